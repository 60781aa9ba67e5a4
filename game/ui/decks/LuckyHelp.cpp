#include "game/ui/decks/LuckyHelp.h"

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/scene/PartOf.h"
#include "game/data/config/GoodsManager.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/window/CloseWith.h"

namespace duskvale {

void LuckyHelp::Describe(engine::Fields& fields) {
    fields("closeBtn", closeBtn)("materials", materials);
}

void LuckyHelp::OnCreated() {
    CloseWith(*closeBtn, *this);
    // The fragments of all cards come from the same places.
    const auto fragments = GoodsManager::GetAllByType(GoodsType::CardFragment);
    if (!fragments.empty()) Add("卡牌碎片", "daoju_jiyisuipian", fragments.front()->source);
    for (const int id : {GoodsManager::Equip(), GoodsManager::Food(), GoodsManager::Prop(), GoodsManager::Magic(),
                         GoodsManager::YiJieKa()})
        if (const GoodsCfg* goods = GoodsManager::GetGameGoods(id)) Add(goods->goodsName, goods->res, goods->source);
}

void LuckyHelp::Add(const std::string& name, const std::string& picture, const std::string& source) {
    engine::Object* row = RM::GetPrefab("materialSource");
    if (!row) return;
    Extends::SetParentInSpriteGroup(*row, *materials);
    engine::PartOf<engine::Image>(*row, "bg/icon").sprite = RM::GetSprite(picture);
    engine::PartOf<engine::Text>(*row, "nameText").SetText(name);
    engine::PartOf<engine::Text>(*row, "source").SetText(source);
}

}  // namespace duskvale
