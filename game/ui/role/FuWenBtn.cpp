#include "game/ui/role/FuWenBtn.h"

#include "engine/assets/Fields.h"
#include "game/data/config/CfgManager.h"
#include "game/data/stores/UserFuWenData.h"
#include "game/framework/assets/RM.h"

namespace duskvale {

void FuWenBtn::Describe(engine::Fields& fields) {
    fields("add", add)("lockGO", lockGO)("icon", icon);
}

UIButton& FuWenBtn::Button() const {
    return *object().Get<UIButton>();
}

void FuWenBtn::SetData(int runeItemId) {
    itemId = runeItemId;
    const auto rune = runeItemId > 0 ? UserFuWenData::GetRuneData(runeItemId) : nullptr;
    const RuneCfg* vo = rune ? CfgManager::GetFuWenCfg(rune->fuWenCfgId) : nullptr;
    icon->object().SetActive(vo != nullptr);
    add->SetActive(!state && !vo);
    Button().isLongTouch = vo != nullptr;
    // There is a rune that nobody wears.
    const auto isFree = [](const FuWenData& each) { return each.rid <= 0; };
    Button().SetNew(!state && !vo && UserFuWenData::Count(isFree) > 0);
    if (vo) icon->sprite = RM::GetSprite(vo->res + std::to_string(rune->quality + 1));
}

void FuWenBtn::SetLockState(bool isLock) {
    state = isLock;
    lockGO->SetActive(isLock);
}

}  // namespace duskvale
