#include "game/ui/pvp/PvpReportWindow.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "engine/ui/ScrollView.h"
#include "game/data/config/CfgManager.h"
#include "game/data/stores/UserInfoData.h"
#include "game/data/stores/UserLocalData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/UIM.h"
#include "game/framework/window/UIWait.h"
#include "game/net/Payload.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/Envelopes.h"
#include "game/ui/CardPictures.h"
#include "game/ui/GoodsImage.h"

namespace duskvale {

// ---- A match -------------------------------------------------------------------------------------------------------

void PvpReportItem::Describe(engine::Fields& fields) {
    fields("content", content)("detail", detail)("line", line)("playBtn", playBtn)("bg", bg)("resultImage",
                                                                                             resultImage);
    fields("avatarMe", me.avatar)("borderMe", me.border)("nameMe", me.name)("TierStarMe", me.TierStar);
    fields("StarValMe", me.StarVal)("popularCardBoxMe", me.popularCardBox);
    fields("avatarOpponent", opponent.avatar)("borderOpponent", opponent.border)("nameOpponent", opponent.name);
    fields("TierStarOpponent", opponent.TierStar)("StarValOpponent", opponent.StarVal);
    fields("popularCardBoxOpponent", opponent.popularCardBox);
}

void PvpReportItem::OnLoaded() {
    playBtn->SetClick([this] {
        if (const auto* row = _data.As<PvpReportItemData>())
            SendEventLogic::Ask(Requests::GetPvpRecord{row->data->record});
    });
    Extends::AddClick(*content, [this] {
        auto* window = UIM::Get<PvpReportWindow>();
        if (const auto* row = _data.As<PvpReportItemData>(); window && row) window->Select(*row);
    });
}

void PvpReportItem::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    const auto& row = *data.As<PvpReportItemData>();
    const UserPvpReportResult& report = *row.data;
    content->SetActive(!row.isDetail);
    detail->SetActive(row.isDetail);
    if (row.isDetail) {
        line->SetActive(report.record == 0);
        playBtn->object().SetActive(report.record != 0);
        ShowCardPictures(*me.popularCardBox, report.me.cardIds);
        return ShowCardPictures(*opponent.popularCardBox, report.op.cardIds);
    }
    bg->sprite = RM::GetSprite(report.win ? "window_zhanbao_sheng_bg" : "window_zhanbao_bai_bg");
    resultImage->sprite = RM::GetSprite(report.win ? "icon_zhanbao_sheng" : "icon_zhanbao_bai");
    UserPvpReportInfo own = report.me;
    // As he looks today.
    if (const auto& profile = UserInfoData::Instance) {
        own.avatar = profile->avatar;
        own.avatarBorder = profile->avatarBorder;
        own.nickName = profile->nickName;
    }
    Show(me, own);
    Show(opponent, report.op);
}

void PvpReportItem::Show(const Side& side, const UserPvpReportInfo& info) {
    side.avatar->object().SetActive(ShowGoods(*side.avatar, info.avatar));
    side.border->object().SetActive(ShowGoods(*side.border, info.avatarBorder));
    side.name->SetText(CfgManager::GetName(info.nickName));
    side.TierStar->sprite = RM::GetSprite("pvp_star_lv" + std::to_string(info.tier));
    side.StarVal->SetText(std::to_string(info.star));
}

void PvpReportItem::SetAnchordPosition(engine::Vec2 position) {
    constexpr float seconds = 0.4f;
    auto& row = *_data.As<PvpReportItemData>();
    const auto from = std::exchange(row.dataPosition, position);
    Tweens().Stop(object());
    if (!std::exchange(row.movie, false) || !from) return IScrollCell::SetAnchordPosition(position);
    object().SetAnchoredPosition(*from);
    Tweens().MoveAnchored(object(), position, seconds).SetEase(engine::Ease::OutCubic);
}

// ---- The window ----------------------------------------------------------------------------------------------------

void PvpReportWindow::Show() {
    constexpr int seconds = 15;
    SendEventLogic::Ask(Requests::GetPvpReports{UserLocalData::Instance->pvpReportVersion});
    // In place of the request's own words.
    UIWait::Open(seconds, "数据正在路上狂奔...");
}

void PvpReportWindow::UpdatePvpReportData(const NetEventData& event) {
    const auto reports = PayloadOf<VersionData<std::vector<UserPvpReportResult>>>(event);
    if (!reports) return;
    UserLocalData::RefreshPvpReport(reports->data, reports->version);
    UIM::Open<PvpReportWindow>();
}

void PvpReportWindow::Describe(engine::Fields& fields) {
    fields("btnClose", btnClose)("scroll", scroll)("noReports", noReports);
}

void PvpReportWindow::OnCreated() {
    CloseWith(*btnClose, *this);
}

void PvpReportWindow::OnOpen() {
    scroll->object().Get<engine::ScrollView>()->locked = true;
    SetData();
}

void PvpReportWindow::OnPopup() {
    auto* view = scroll->object().Get<engine::ScrollView>();
    view->JumpToStart();
    view->locked = false;
}

void PvpReportWindow::SetData() {
    pvpReports.clear();
    selected = nullptr;
    for (const UserPvpReportResult& report : UserLocalData::Instance->pvpReports)
        pvpReports.push_back(std::make_shared<PvpReportItemData>(PvpReportItemData{.data = &report}));
    noReports->SetActive(pvpReports.empty());
    scroll->ClearData();
    scroll->AddDataList({pvpReports.begin(), pvpReports.end()});
}

void PvpReportWindow::Select(const PvpReportItemData& report) {
    selected = selected == report.data ? nullptr : report.data;
    scroll->datas.clear();
    for (const Row& row : pvpReports) {
        row->movie = true;
        scroll->datas.emplace_back(row);
        if (row->data == selected)
            scroll->datas.emplace_back(std::make_shared<PvpReportItemData>(PvpReportItemData{selected, true}));
    }
    scroll->ForceRefresh();
}

}  // namespace duskvale
