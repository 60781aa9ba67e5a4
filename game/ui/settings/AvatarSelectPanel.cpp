/*
 * Lets the player pick an avatar and borders from tabbed lists. The choice lives in
 * PlayerAvatarManagement: Choose changes it there, the cells and the preview read it back, and the
 * confirm button saves it. The cells find the panel through UIM, both to report a tap and to learn
 * which list is on show.
 */
#include "game/ui/settings/AvatarSelectPanel.h"

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/ui/Toggle.h"
#include "game/data/config/GoodsManager.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/Tabs.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/UIM.h"
#include "game/ui/GoodsImage.h"

namespace duskvale {

void AvatarSelectPanel::Describe(engine::Fields& fields) {
    fields("avatar", avatar)("border", border)("source", source)("scroll", scroll);
    fields("closeBtn", closeBtn)("confirmBtn", confirmBtn);
    // The places in toggles must follow the values of AvatarSelectType, as a tab's index is cast
    // to that type and back.
    fields("avatarTab", toggles[0])("borderTab", toggles[1])("roleBorderTab", toggles[2]);
}

void AvatarSelectPanel::OnCreated() {
    CloseWith(*closeBtn, *this);
    confirmBtn->SetClick([this] {
        PlayerAvatarManagement::Save();
        UIM::Close(*this);
    });
    OnTab(toggles, [this](std::size_t tab) { ShowList(static_cast<AvatarSelectType>(tab)); });
}

void AvatarSelectPanel::OnOpen() {
    // Comes first because the list and the preview both read from PlayerAvatarManagement.
    PlayerAvatarManagement::Refresh();
    toggles[static_cast<std::size_t>(currentType)]->Set(true, false);
    ShowList(currentType);
    ShowPreview();
}

void AvatarSelectPanel::ShowList(AvatarSelectType type) {
    currentType = type;
    // The old text told of an item in the list that is being replaced.
    source->SetText("");
    scroll->ClearData();
    std::vector<ScrollData> entries;
    for (const PlayerResItem& item : PlayerAvatarManagement::GetList(type)) entries.push_back(ScrollData::Of(item));
    scroll->AddDataList(entries);
}

void AvatarSelectPanel::ShowPreview() {
    ShowGoods(*avatar, PlayerAvatarManagement::Selected(AvatarSelectType::Avatar));
    ShowGoods(*border, PlayerAvatarManagement::Selected(AvatarSelectType::Border));
}

void AvatarSelectPanel::Choose(const PlayerResItem& item) {
    // What is still missing tells where to get it.
    source->SetText("来源: " + item.good->remark);
    // A locked item only shows its source, and one already chosen needs no redraw.
    if (!item.unlock || PlayerAvatarManagement::Selected(currentType) == item.good->id) return;
    PlayerAvatarManagement::Change(currentType, item.good->id);
    // The mark has to leave the old cell and appear on the new one, so the shown cells are drawn
    // again.
    scroll->ForceRefresh();
    ShowPreview();
}

void PlayerResSelectCell::Describe(engine::Fields& fields) {
    fields("btn", btn)("pic", pic)("selected", selected)("lock", lock);
}

void PlayerResSelectCell::OnLoaded() {
    btn->SetClick([this] {
        auto* panel = UIM::Get<AvatarSelectPanel>();
        if (const auto* item = GetData().As<PlayerResItem>(); panel && item) panel->Choose(*item);
    });
}

void PlayerResSelectCell::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    const auto* item = data.As<PlayerResItem>();
    const auto* panel = UIM::Get<AvatarSelectPanel>();
    // Without the panel there is no current list to compare the item with.
    if (!item || !panel) return;
    ShowGoods(*pic, item->good->id);
    // A cell can be given one item after another, so the gray of a locked one has to be taken off
    // again for an unlocked one.
    pic->material = item->unlock ? nullptr : GrayMaterial();
    selected->SetActive(PlayerAvatarManagement::Selected(panel->currentType) == item->good->id);
    lock->SetActive(!item->unlock);
}

}  // namespace duskvale
