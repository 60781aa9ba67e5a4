/*
 * Lists the zones known to GameServerManagement and lets the player move to another one. SetData
 * turns each zone into a row, which a GameServerItem draws; a click there asks for confirmation
 * before the change. The window's own hooks only steer the scrolling, so SetData has to be called
 * from outside.
 */
#include "game/ui/title/ChangeServerPanel.h"

#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "engine/draw/Text.h"
#include "engine/ui/ScrollView.h"
#include "game/data/config/Cfgm.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Tools.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/UIM.h"
#include "game/net/GameServerManagement.h"
#include "game/ui/GoodsImage.h"

namespace duskvale {

void ChangeServerPanel::Describe(engine::Fields& fields) {
    fields("closeBtn", closeBtn)("scroll", scroll)("scroll", view);
}

void ChangeServerPanel::OnCreated() {
    CloseWith(*closeBtn, *this);
}

// Scrolling stays locked until OnPopup, which first jumps to the start and then frees it.
void ChangeServerPanel::OnOpen() {
    view->locked = true;
}

void ChangeServerPanel::OnPopup() {
    view->JumpToStart();
    view->locked = false;
}

void ChangeServerPanel::SetData() {
    scroll->ClearData();
    // Copies: the list itself changes with the choice.
    std::vector<ScrollData> zones;
    for (const ZoneStatusVo& zone : GameServerManagement::serverList) zones.push_back(ScrollData::Of(zone));
    if (zones.empty()) engine::Log::Info("服务器列表为空");
    scroll->AddDataList(zones);
}

void GameServerItem::Describe(engine::Fields& fields) {
    fields("btnChange", btnChange)("textName", textName)("status", status);
    fields("avatar", avatar)("border", border)("iconRecommend", iconRecommend);
}

void GameServerItem::OnLoaded() {
    btnChange->SetClick([this] { Choose(); });
}

void GameServerItem::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    const ZoneStatusVo* zone = data.As<ZoneStatusVo>();
    if (!zone) return;
    textName->SetText(zone->name);
    status->color = Tools::GetSeverStatusColor(static_cast<ServerStatus>(zone->status));
    // ShowGoods tells whether there is a picture to show; without one the object is hidden, so a
    // reused row does not keep the last zone's avatar or border.
    avatar->object().SetActive(ShowGoods(*avatar, zone->avatar));
    border->object().SetActive(ShowGoods(*border, zone->avatarBorder));
    enum { New = 1, Recommended = 2 };
    const char* mark = zone->recommendType == Recommended ? "icon_tuijian"
                       : zone->recommendType == New       ? "icon_new"
                                                          : "";
    // The sprite decides, not the mark: the icon is hidden when RM finds none.
    iconRecommend->sprite = RM::GetSprite(mark);
    iconRecommend->object().SetActive(iconRecommend->sprite != nullptr);
}

void GameServerItem::Choose() {
    const ZoneStatusVo* zone = GetData().As<ZoneStatusVo>();
    const ZoneStatusVo* current = GameServerManagement::GetCurrentServerInfo();
    if (!zone || !current) {
        engine::Log::Info("暂未选择服务器");
        return;
    }
    // Compared by zoneId, because the row holds a copy and its address would never match the
    // current zone's.
    if (current->zoneId == zone->zoneId) {
        engine::Log::Info("当前服务器已经是[" + zone->name + "]");
        return;
    }
    // The id is copied into the answer's handler, which therefore needs neither this cell nor its
    // data when it runs. The panel closes before ChangeServer is called, so the list is gone when
    // the zone changes.
    Confirm::Open(
        "是否切换到[" + zone->name + "]",
        [id = zone->zoneId](bool isOk) {
            if (!isOk) return;
            UIM::Close<ChangeServerPanel>();
            GameServerManagement::ChangeServer(id);
        },
        true);
}

}  // namespace duskvale
