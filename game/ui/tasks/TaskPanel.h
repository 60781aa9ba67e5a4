#pragma once
#include <array>
#include <vector>

#include "engine/draw/Text.h"
#include "engine/ui/Toggle.h"
#include "game/framework/widget/IScrollCell.h"
#include "game/framework/window/Window.h"
#include "game/ui/tasks/DayRewardManager.h"

namespace duskvale {

class RewardItem;
class Scroll;
class SupplyRewardTab;
class UIButton;
struct TaskItemVo;

// A task in a list: how far it is, what it brings, and the way to where it is done.
class TaskCell : public IScrollCell {
  public:
    struct Data {
        const TaskItemVo* vo = nullptr;
        int completeValue = 0;
        TaskState state = TaskState::Pending;
        const char* taskType = "";
    };

    void RefreshData(const ScrollData& data, int index) override;
    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    void ShowProgress(const Data& task);

    engine::Ref<engine::Text> taskName, proText;
    engine::Ref<engine::Object> pro, taken;
    std::array<engine::Ref<RewardItem>, 2> rewards;
    engine::Ref<UIButton> tiaozhan, linqu;
    int shown = 0;       // the task's id
    float progress = 0;  // that the bar shows
};

// The supply pass, the daily and the weekly tasks.
class TaskPanel : public Window {
  public:
    enum Tab { Supply, Daily, Weekly };
    static inline const UICfg info{
        .name = "TaskPanel", .path = "taskPanel", .layer = 1, .resConfigs = Atlases({"day_atlas", "shouji_atlas"})};

    static void Open(Tab tab = Supply);
    void SelectTab(Tab tab);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnRefresh() override;
    void OnPopup() override;
    void OnClosed() override;

  private:
    void OnSelect(Tab tab);
    void Fill(Scroll& scroll, const char* list);
    void CheckRedTag();

    engine::Ref<UIButton> closeBtn;
    std::array<engine::Ref<engine::Toggle>, 3> toggles;
    std::array<engine::Ref<engine::Object>, 3> panels;
    engine::Ref<SupplyRewardTab> supplyPanel;
    engine::Ref<Scroll> dailyScroll, weeklyScroll;
    Tab current = Supply;
};

}  // namespace duskvale
