#include "game/ui/tasks/DayPanel.h"

#include <string>

#include "engine/assets/Fields.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/Cfgm.h"
#include "game/framework/base/Session.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/SendEventLogic.h"
#include "game/ui/collection/SJRewardCell.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "game/ui/tasks/DayRewardManager.h"
#include "game/ui/tasks/TaskPanel.h"

namespace duskvale {
namespace {

// The login day that the player has been told of.
PerPlayer<int> toldDay;

void Claim(int task) {
    switch (DayRewardManager::StateOf(DayRewardData::ins->GetLoginTaskStatus(task))) {
        case TaskState::Pending:
            return GameTips::Open("亲，这个奖励还没到领取时间哦");
        case TaskState::Claimable:
            return DayRewardManager::Receive("loginTask", task);
        case TaskState::Taken:
            return GameTips::Open("已经领过的奖励，不能重复领取哦");
    }
}

}  // namespace

// ---- The first days ------------------------------------------------------------------------------------------------

void DayPanel::Describe(engine::Fields& fields) {
    fields("closeBtn", closeBtn);
    for (std::size_t i = 0; i < items.size(); ++i) fields("day" + std::to_string(i + 1), items[i]);
}

void DayPanel::OnCreated() {
    CloseWith(*closeBtn, *this);
}

void DayPanel::OnOpen() {
    Listen<DayRewardsChanged>([this] { Refresh(); });
    SendEventLogic::RefreshTaskData();
    Refresh();
}

void DayPanel::OnPopup() {
    EM::Send(TutorialCues::SevenDaysOpened);
}

void DayPanel::OnClosed() {
    EM::Send(TutorialCues::LobbyOpened);
}

void DayPanel::Refresh() {
    const std::vector<TaskItemVo>& days = Cfgm::GetLoginTaskCfg();
    for (std::size_t i = 0; i < items.size(); ++i) {
        const auto status =
            i < days.size() && DayRewardData::ins ? DayRewardData::ins->GetLoginTaskStatus(days[i].id) : nullptr;
        items[i]->object().SetActive(status && !days[i].rewards.empty());
        if (!items[i]->object().activeSelf()) continue;
        items[i]->SetThreshold("第" + std::to_string(i + 1) + "天");
        items[i]->SetData(static_cast<SJRewardCell::State>(DayRewardManager::StateOf(status)), days[i].rewards.front(),
                          [id = days[i].id] { Claim(id); });
    }
}

// ---- A new day -----------------------------------------------------------------------------------------------------

void DayMainPanel::OpenOnNewDay() {
    const std::vector<TaskItemVo>& days = Cfgm::GetLoginTaskCfg();
    const auto status =
        !days.empty() && DayRewardData::ins ? DayRewardData::ins->GetLoginTaskStatus(days.front().id) : nullptr;
    if (!status || status->completeValue <= 1 || *toldDay == status->completeValue) return;
    // Who has taken the day's reward knows already.
    if (!DayRewardManager::HasLoginTaskRewards() || UIM::NowWindow() != UIM::Get<LobbyWindow>()) return;
    *toldDay = status->completeValue;
    UIM::Open<DayMainPanel>();
}

void DayMainPanel::Describe(engine::Fields& fields) {
    fields("closeBtn", closeBtn)("chakanBtn", chakanBtn);
}

void DayMainPanel::OnCreated() {
    LeaveWith(*closeBtn, *this, [] { UIM::Close<DayMainPanel>(WindowCloseMovie::Scale); });
    chakanBtn->SetClick([] {
        TaskPanel::Open();
        UIM::Close<DayMainPanel>();
    });
}

void DayMainPanel::OnPopup() {
    EM::Send(TutorialCues::DayMainOpened);
}

}  // namespace duskvale
