/*
 * Shows the supply pass, the daily and the weekly tasks on three tabs, whose toggles and panels
 * share the numbering of Tab. Opening the panel asks the server for task data and meanwhile fills
 * the lists from DayRewardData; DayRewardsChanged then brings another refresh. Fill joins the
 * configured tasks with their stored status, sorts them and hands them to a scroll, whose cells
 * draw them. A cell's buttons either claim through DayRewardManager or lead, by way of Go, to
 * where the task is done.
 */
#include "game/ui/tasks/TaskPanel.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "engine/scene/PartOf.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/Cfgm.h"
#include "game/data/goods/GameGoods.h"
#include "game/data/stores/UserLocalData.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/Tabs.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/UIM.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Kinds.h"
#include "game/protocol/TaskTarget.h"
#include "game/ui/RewardItem.h"
#include "game/ui/ads/AdWindow.h"
#include "game/ui/collection/SoulPanel.h"
#include "game/ui/decks/CardGroupList.h"
#include "game/ui/mall/PurchaseWindow.h"
#include "game/ui/run/Modes.h"
#include "game/ui/runes/FuWenMainPanel.h"
#include "game/ui/summon/ChouKaPanel.h"
#include "game/ui/tasks/SupplyPass.h"

namespace duskvale {
namespace {

constexpr const char *dayTask = "dayTask", *weekTask = "weekTask";

// Opens the place where such tasks are done.
void Go(TaskTarget target) {
    // Activity is answered by a tab of this same panel, so the panel stays; the other targets
    // close it first.
    if (target == TaskTarget::Activity) return TaskPanel::Open(TaskPanel::Daily);
    UIM::Close<TaskPanel>();
    switch (target) {
        case TaskTarget::EndlessRun:
            return Mode::Enter(GameMode::EndLess);
        case TaskTarget::DailyChallenge:
            return Mode::Enter(GameMode::DailyChallenge);
        case TaskTarget::ChapterRun:
            return Mode::Enter(GameMode::Level);
        case TaskTarget::Ad:
            return AdWindow::Open(AdType::HunHuo);
        case TaskTarget::DeckEdit:
        case TaskTarget::Upgrade:
            return UIM::Switch<CardGroupList>();
        case TaskTarget::SoulHarvest:
            return UIM::Switch<SoulPanel>();
        case TaskTarget::Summon:
            return UIM::Switch<ChouKaPanel>();
        case TaskTarget::Purchase:
            return PurchaseWindow::Open(PurchaseShopType::Mystery);
        case TaskTarget::RuneUpgrade: {
            // Everybody has the first role, and its first slot.
            constexpr int role = 1;
            return UIM::Open<FuWenMainPanel>([](FuWenMainPanel& runes) { runes.OpenSuccess(role, 0); });
        }
        // A login task has no place to open, so closing the panel is all that happens. Activity
        // has returned before the switch.
        case TaskTarget::LoginDay:
        case TaskTarget::Activity:
            return;
    }
}

// Fades a tab in or out. The running fade is stopped first, or a hide still under way could work
// against a tab that was chosen again. A tab caught at alpha 0.4 is still active and brightens
// from there; one that was off starts from 0.
void ShowTab(engine::Object& tab, bool isShown) {
    constexpr float seconds = 0.3f;
    Tweens().Stop(tab);
    if (isShown) {
        if (!tab.activeSelf()) tab.SetAlpha(0);
        tab.SetActive(true);
        Tweens().Fade(tab, 1, seconds);
    } else if (tab.activeSelf()) {
        Tweens().Fade(tab, 0, seconds).OnEnd([&tab] { tab.SetActive(false); });
    }
}

}  // namespace

// ---- A task --------------------------------------------------------------------------------------------------------

void TaskCell::Describe(engine::Fields& fields) {
    fields("taskName", taskName)("proText", proText)("pro", pro)("taken", taken);
    fields("reward1", rewards[0])("reward2", rewards[1])("tiaozhan", tiaozhan)("linqu", linqu);
}

// Both handlers read _data at the click and not here, because a cell keeps its handlers while the
// list gives it other tasks.
void TaskCell::OnLoaded() {
    tiaozhan->SetClick([this] { Go(static_cast<TaskTarget>(_data.As<Data>()->vo->targetType)); });
    linqu->SetClick([this] {
        const Data& task = *_data.As<Data>();
        DayRewardManager::Receive(task.taskType, task.vo->id);
    });
}

void TaskCell::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    const Data& task = *data.As<Data>();
    taskName->SetText(task.vo->GetRemark());
    // A task with one reward fills slot 0 and hides slot 1, which may still hold a reward of the
    // cell's previous task.
    for (std::size_t i = 0; i < rewards.size(); ++i) {
        const bool isThere = i < task.vo->rewards.size();
        rewards[i]->object().SetActive(isThere);
        if (isThere) rewards[i]->SetData(GameGoods::Create(task.vo->rewards[i]));
    }
    linqu->object().SetActive(task.state == TaskState::Claimable);
    tiaozhan->object().SetActive(task.state == TaskState::Pending);
    taken->SetActive(task.state == TaskState::Taken);
    ShowProgress(task);
}

// Moves the bar from the value it last showed to the new one. The target is at least 1, so the
// division below never meets a zero, and the count is held between 0 and the target: 7 of 5 reads
// "5/5" and fills the bar.
void TaskCell::ShowProgress(const Data& task) {
    const int target = std::max(1, task.vo->targetValue), now = std::clamp(task.completeValue, 0, target);
    proText->SetText(std::to_string(now) + "/" + std::to_string(target));
    const float part = static_cast<float>(now) / static_cast<float>(target);
    // Another task starts its bar at 0. With the same id the bar goes on from what it shows: a
    // refresh from 2/5 to 3/5 runs from 0.4 to 0.6.
    if (shown != task.vo->id) progress = 0;
    shown = task.vo->id;
    const auto show = [this](float value) {
        progress = value;
        SetBar(*pro, value);
    };
    Tweens().Stop(*pro);
    if (task.state == TaskState::Taken) return show(part);
    show(progress);
    if (part == progress) return;
    Tweens()
        .Run(*pro, 0.4f, [show, from = progress, part](float t) { show(from + (part - from) * t); })
        .SetEase(engine::Ease::InCirc);
}

// ---- The window ----------------------------------------------------------------------------------------------------

void TaskPanel::Open(Tab tab) {
    UIM::Open<TaskPanel>([tab](TaskPanel& panel) { panel.SelectTab(tab); });
}

void TaskPanel::Describe(engine::Fields& fields) {
    fields("closeBtn", closeBtn)("supply", toggles[Supply])("daily", toggles[Daily])("weekly", toggles[Weekly]);
    fields("supplyPanel", panels[Supply])("dailyPanel", panels[Daily])("weeklyPanel", panels[Weekly]);
    // The name supplyPanel is bound twice: above as the object that the tabs switch, here as the
    // component that OnRefresh calls.
    fields("supplyPanel", supplyPanel)("dailyScroll", dailyScroll)("weeklyScroll", weeklyScroll);
}

void TaskPanel::OnCreated() {
    CloseWith(*closeBtn, *this);
    OnTab(toggles, [this](std::size_t tab) { OnSelect(static_cast<Tab>(tab)); });
}

void TaskPanel::OnOpen() {
    // Several lists come with one answer.
    Listen<DayRewardsChanged>([this] { RefreshSoon(); });
    // The listener is in place before the request goes out, so the answer finds it. OnRefresh
    // shows what the store already holds until then.
    SendEventLogic::RefreshTaskData();
    OnRefresh();
}

void TaskPanel::OnPopup() {
    EM::Send(TutorialCues::DayTasksOpened);
}

void TaskPanel::OnClosed() {
    EM::Send(TutorialCues::LobbyOpened);
}

// Switches at once, without the fades of OnSelect. Stopping the tweens and setting alpha to 1
// clears what an interrupted ShowTab leaves behind.
void TaskPanel::SelectTab(Tab tab) {
    current = tab;
    for (std::size_t i = 0; i < panels.size(); ++i) {
        const bool isChosen = i == static_cast<std::size_t>(tab);
        toggles[i]->Set(isChosen, false);
        Tweens().Stop(*panels[i]);
        panels[i]->SetAlpha(1);
        panels[i]->SetActive(isChosen);
    }
}

void TaskPanel::OnSelect(Tab tab) {
    if (tab == current) return;
    ShowTab(*panels[static_cast<std::size_t>(current)], false);
    ShowTab(*panels[static_cast<std::size_t>(tab)], true);
    current = tab;
}

void TaskPanel::OnRefresh() {
    Fill(*dailyScroll, dayTask);
    Fill(*weeklyScroll, weekTask);
    supplyPanel->Refresh();
    CheckRedTag();
}

void TaskPanel::Fill(Scroll& scroll, const char* list) {
    if (!DayRewardData::ins) return;
    const DayRewardData& store = *DayRewardData::ins;
    // Compares addresses and not text, so callers must pass dayTask or weekTask themselves. The
    // same pointer goes on in each entry, for the cell to hand to DayRewardManager::Receive.
    const bool isDaily = list == dayTask;
    std::vector<TaskCell::Data> tasks;
    for (const TaskItemVo& vo : isDaily ? Cfgm::GetTaskDay() : Cfgm::GetWeekTasksConfig()) {
        const auto status = isDaily ? store.GetDayTaskStatus(vo.id) : store.GetWeekTaskStatus(vo.id);
        // The server gives no tasks for what is still closed.
        if (status) tasks.push_back({&vo, status->completeValue, DayRewardManager::StateOf(status), list});
    }
    // Claimable becomes -1 and so comes before states numbered from 0, which keep the order of
    // their values. The stable sort leaves tasks of equal state in the configuration's order.
    const auto rank = [](TaskState state) { return state == TaskState::Claimable ? -1 : static_cast<int>(state); };
    std::stable_sort(tasks.begin(), tasks.end(),
                     [&](const TaskCell::Data& a, const TaskCell::Data& b) { return rank(a.state) < rank(b.state); });
    std::vector<ScrollData> entries;
    for (const TaskCell::Data& task : tasks) entries.push_back(ScrollData::Of(task));
    scroll.datas = std::move(entries);
    scroll.ForceRefresh();
}

void TaskPanel::CheckRedTag() {
    // The order must be that of Tab, since the index picks the toggle: entry 1 goes to
    // toggles[Daily].
    const std::array news = {DayRewardManager::HasSupplyRewards(), DayRewardManager::HasDayTaskRewards(),
                             DayRewardManager::HasWeekTaskRewards()};
    for (std::size_t i = 0; i < toggles.size(); ++i) engine::PartOf(toggles[i]->object(), "hasNew").SetActive(news[i]);
}

}  // namespace duskvale
