#include "game/data/stores/DayRewardData.h"

namespace duskvale {

void DayRewardData::Merge(Tasks DayRewardData::*held, const std::vector<TaskStatusVo>& received) {
    DayRewardData& store = Loaded();
    for (const TaskStatusVo& task : received) (store.*held)[task.taskId] = std::make_shared<TaskStatusVo>(task);
    store.Changed<DayRewardsChanged>(store.version);
}

bool DayRewardData::HasRewards(const Tasks& tasks) {
    return std::any_of(tasks.begin(), tasks.end(), [](const auto& task) { return task.second->HasReward(); });
}

DayRewardData::Task DayRewardData::Find(const Tasks& tasks, int taskId) {
    const Task* task = tasks.Get(taskId);
    return task ? *task : nullptr;
}

void DayRewardData::UpdateSupplyReward(const SupplyRewardVo& state) {
    DayRewardData& store = Loaded();
    store.userSupplyRewardData = std::make_shared<SupplyRewardVo>(state);
    store.Save();
}

bool DayRewardData::HasSupplyRewards() const {
    if (!userSupplyRewardData) return false;
    const SupplyRewardVo& state = *userSupplyRewardData;
    const std::vector<TaskItemVo>& steps = Cfgm::GetTaskActive();
    const auto canTake = [&](int taken) {
        return std::any_of(steps.begin(), steps.end(), [&](const TaskItemVo& step) {
            return state.point >= step.targetValue && taken < step.targetValue;
        });
    };
    return canTake(state.receivePoint) || (state.superiorStatus > 0 && canTake(state.superiorReceivePoint));
}

bool DayRewardData::GetSupplyRewardLockStatus() const {
    return userSupplyRewardData && userSupplyRewardData->superiorStatus == 0;
}

int DayRewardData::GetTaskCount(TaskType type) const {
    switch (type) {
        case TaskType::Day:
            return static_cast<int>(dayTaskStatus.size());
        case TaskType::Week:
            return static_cast<int>(weekTaskStatus.size());
        case TaskType::Login:
            return static_cast<int>(loginTaskStatus.size());
    }
    return 0;
}

void DayRewardData::Members(engine::JsonMembers& json) {
    json("dayTaskStatus", dayTaskStatus);
    json("weekTaskStatus", weekTaskStatus);
    json("loginTaskStatus", loginTaskStatus);
    json("userSupplyRewardData", userSupplyRewardData);
}

}  // namespace duskvale
