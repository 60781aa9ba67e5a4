#pragma once
#include <vector>

#include "game/data/config/Cfgm.h"
#include "game/data/stores/PlayerStore.h"
#include "game/framework/base/OrderedMap.h"
#include "game/protocol/records/TaskRecords.h"

namespace duskvale {

enum class TaskType { Day = 1, Week = 2, Login = 3 };

struct DayRewardsChanged {
    static constexpr const char* Name = "NeedRefreshTaskTab";
};

// How far the player's tasks and his supply pass are.
class DayRewardData : public PlayerStore<DayRewardData> {
  public:
    using Task = std::shared_ptr<TaskStatusVo>;
    static constexpr std::shared_ptr<DayRewardData>& ins = Instance;

    // Null until the server has sent it.
    std::shared_ptr<SupplyRewardVo> userSupplyRewardData;

    // Tasks that the server does not name stay. The red marks of the lobby and the task window follow the event.
    static void UpdateDayTask(const std::vector<TaskStatusVo>& tasks) { Merge(&DayRewardData::dayTaskStatus, tasks); }
    static void UpdateWeekTask(const std::vector<TaskStatusVo>& tasks) { Merge(&DayRewardData::weekTaskStatus, tasks); }
    static void UpdateLoginTask(const std::vector<TaskStatusVo>& tasks) {
        Merge(&DayRewardData::loginTaskStatus, tasks);
    }
    static void UpdateSupplyReward(const SupplyRewardVo& state);

    // Whether something is reached and not yet taken.
    bool HasDayTaskRewards() const { return HasRewards(dayTaskStatus); }
    bool HasWeekTaskRewards() const { return HasRewards(weekTaskStatus); }
    bool HasLoginTaskRewards() const { return HasRewards(loginTaskStatus); }
    bool HasSupplyRewards() const;
    // Whether the supply pass's better row is still to be bought.
    bool GetSupplyRewardLockStatus() const;

    // Null when the server has sent none.
    Task GetDayTaskStatus(int taskId) const { return Find(dayTaskStatus, taskId); }
    Task GetWeekTaskStatus(int taskId) const { return Find(weekTaskStatus, taskId); }
    Task GetLoginTaskStatus(int taskId) const { return Find(loginTaskStatus, taskId); }
    int GetTaskCount(TaskType type) const;

    void Members(engine::JsonMembers& json) override;

  private:
    using Tasks = OrderedMap<int, Task>;
    static void Merge(Tasks DayRewardData::*held, const std::vector<TaskStatusVo>& received);
    static bool HasRewards(const Tasks& tasks);
    static Task Find(const Tasks& tasks, int taskId);

    Tasks dayTaskStatus;
    Tasks weekTaskStatus;
    Tasks loginTaskStatus;
};

}  // namespace duskvale
