#include "game/ui/RewardItem.h"

#include "engine/assets/Fields.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Tools.h"
#include "game/framework/widget/Extends.h"
#include "game/protocol/records/RewardItemVo.h"
#include "game/ui/ItemTips.h"

namespace duskvale {

void RewardItem::Describe(engine::Fields& fields) {
    fields("bg", bg)("icon", icon)("isEx", isEx)("light", light)("numText", numText)("starsLayer", starsLayer);
    fields("fragment", fragment)("sparks", sparks);
}

void RewardItem::OnLoaded() {
    Extends::AddClick(
        object(), [this] { ItemTips::Open(goods_); }, false);
}

std::string RewardItem::BorderSprite(const GameGoods& goods) {
    const int level = goods.Level();
    // In the colours that runes are called by.
    if (goods.type == GoodsType::Rune) return "fuwen_bg_" + std::to_string(level);
    return level >= 1 && level <= 5 ? "daoju_bg_" + std::to_string(level) : "daoju_bg";
}

void RewardItem::ShowStars(engine::Object& row, const GameGoods& goods) {
    row.SetActive(goods.type == GoodsType::Rune);
    if (goods.type != GoodsType::Rune) return;
    const RuneGrade grade = RuneGrade::Of(goods.exData);
    int place = 0;
    for (const auto& star : row.children()) {
        star->SetActive(place++ < grade.stars);
        star->Get<engine::Image>()->sprite = RM::GetSprite(grade.StarSprite());
    }
}

void RewardItem::FillRow(engine::Object& row, const std::vector<RewardItemVo>& rewards) {
    for (const auto& child : row.children()) child->SetActive(false);
    std::size_t place = 0;
    for (const RewardItemVo& reward : rewards) {
        if (place == row.children().size()) {
            auto* made = RM::GetPrefab<RewardItem>("rewardItem_smaple");
            if (!made) return;
            Extends::SetParentInSpriteGroup(made->object(), row);
        }
        const auto& cell = row.children()[place++];
        cell->SetActive(true);
        cell->Get<RewardItem>()->SetData(GameGoods::Create(reward));
    }
}

void RewardItem::SetData(const GameGoods& goods) {
    constexpr int shining = 5;
    constexpr engine::Color Normal{0, 1, 0.984375f, 1}, Ex{1, 0.78125f, 0.17578125f, 1};
    goods_ = goods;
    icon->sprite = RM::GetSprite(goods.res);
    icon->SetEnabled(icon->sprite != nullptr);
    if (goods.border) bg->sprite = RM::GetSprite(BorderSprite(goods));
    numText->SetText(goods.count > 1 ? Tools::GetNumStr(goods.count) : "");
    isEx->object().SetActive(goods.isEx == 1 || goods.isEx == 2);
    if (goods.isEx > 0) isEx->sprite = RM::GetSprite(goods.isEx == 1 ? "icon_ewaihuode" : "icon_shoutongjiangli");
    light->object().SetActive(goods.Level() >= shining);
    if (sparks) sparks->startColor = goods.isEx > 0 ? Ex : Normal;
    fragment->SetActive(goods.type == GoodsType::CardFragment);
    ShowStars(*starsLayer, goods);
}

}  // namespace duskvale
