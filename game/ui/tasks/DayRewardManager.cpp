#include "game/ui/tasks/DayRewardManager.h"

#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"

namespace duskvale {

TaskState DayRewardManager::StateOf(const DayRewardData::Task& status) {
    if (!status || status->completeValue < status->targetValue) return TaskState::Pending;
    return status->status ? TaskState::Taken : TaskState::Claimable;
}

bool DayRewardManager::HasDayTaskRewards() {
    return DayRewardData::ins && DayRewardData::ins->HasDayTaskRewards();
}
bool DayRewardManager::HasWeekTaskRewards() {
    return DayRewardData::ins && DayRewardData::ins->HasWeekTaskRewards();
}
bool DayRewardManager::HasLoginTaskRewards() {
    return DayRewardData::ins && DayRewardData::ins->HasLoginTaskRewards();
}
bool DayRewardManager::HasSupplyRewards() {
    return DayRewardData::ins && DayRewardData::ins->HasSupplyRewards();
}

void DayRewardManager::Receive(const char* list, int taskId) {
    Requests::ReceiveTaskReward request;
    request.taskType = list;
    request.taskId = taskId;
    SendEventLogic::Ask(request);
}

}  // namespace duskvale
