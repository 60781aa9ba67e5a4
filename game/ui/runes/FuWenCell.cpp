/*
 * Draws one rune of the list and hands a tap on it to FuWenMainPanel. RefreshData redraws the cell
 * from its FuwenCellData entry, and SetAnchordPosition places it and writes the place back into
 * that entry. So the entry, not the cell, remembers where the rune stood.
 */
#include "game/ui/runes/FuWenCell.h"

#include "engine/assets/Fields.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/RoleVo.h"
#include "game/data/goods/GameGoods.h"
#include "game/data/stores/FuWenData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"
#include "game/ui/RewardItem.h"
#include "game/ui/runes/FuWenMainPanel.h"

namespace duskvale {

void FuWenCell::Describe(engine::Fields& fields) {
    fields("bg", bg)("icon", icon)("head", head)("stars", stars)("selector", selector)("selectSate", selectSate);
}

void FuWenCell::OnLoaded() {
    Extends::AddClick(object(), [this] {
        if (auto* data = GetData().As<FuwenCellData>()) UIM::Get<FuWenMainPanel>()->ClickCell(*data);
    });
}

void FuWenCell::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    const auto* entry = data.As<FuwenCellData>();
    object().SetActive(entry != nullptr);
    // An empty entry is a gap in the grid: the cell is hidden and nothing below may read it.
    if (!entry) return;
    const GameGoods goods = GameGoods::CreateByFuWenData(entry->vo->itemId);
    bg->sprite = RM::GetSprite(RewardItem::BorderSprite(goods));
    icon->sprite = RM::GetSprite(goods.res);
    RewardItem::ShowStars(*stars, goods);
    // A rid of 0 or less means that nobody wears the rune, so no head is shown.
    const RoleVo* wearer = entry->vo->rid > 0 ? CardTables::GetRole(entry->vo->rid) : nullptr;
    head->object().SetActive(wearer != nullptr);
    if (wearer) head->sprite = RM::GetSprite(wearer->res + "_TX");
    selector->SetActive(entry->isRecycling);
    selectSate->SetActive(entry->isSelect);
}

void FuWenCell::SetAnchordPosition(engine::Vec2 position) {
    auto* entry = GetData().As<FuwenCellData>();
    // A glide that is still running would go on moving the cell away from the place set below.
    Tweens().Stop(object());
    // A rune placed for the first time has no earlier position, so it appears at its place without
    // a glide.
    if (entry && entry->isMovie2 && entry->dataPosition && *entry->dataPosition != position) {
        object().SetAnchoredPosition(*entry->dataPosition);
        Tweens().MoveAnchored(object(), position, 0.3f).SetEase(engine::Ease::OutCubic);
    } else {
        object().SetAnchoredPosition(position);
    }
    // This is the target, even while the glide is under way, so a move that interrupts it starts
    // from there.
    if (entry) entry->dataPosition = position;
}

}  // namespace duskvale
