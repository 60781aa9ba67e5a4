#pragma once
#include "game/data/stores/DayRewardData.h"

namespace duskvale {

enum class TaskState { Pending, Claimable, Taken };

// What the lobby and the task screens ask about the player's tasks, and how they take what is due.
struct DayRewardManager {
    static TaskState StateOf(const DayRewardData::Task& status);
    static bool HasDayTaskRewards();
    static bool HasWeekTaskRewards();
    static bool HasLoginTaskRewards();
    static bool HasSupplyRewards();
    // `list` is a list of "taskConfig".
    static void Receive(const char* list, int taskId);
};

}  // namespace duskvale
