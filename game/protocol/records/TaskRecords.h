#pragma once
#include <string>

#include "engine/base/JsonMembers.h"
#include "game/framework/time/DateTime.h"
#include "game/protocol/records/DateArray.h"

namespace duskvale {

// How far a task is.
struct TaskStatusVo {
    int userId = 0;
    int taskId = 0;
    int completeValue = 0;
    int targetValue = 0;
    int targetType = 0;
    // The reward has been taken.
    bool status = false;

    bool HasReward() const { return completeValue >= targetValue && !status; }

    void Members(engine::JsonMembers& json) {
        json("userId", userId);
        json("taskId", taskId);
        json("completeValue", completeValue);
        json("targetValue", targetValue);
        json("targetType", targetType);
        json("status", status);
    }
};

struct ReceiveTaskRewardVo {
    std::string taskType;
    int taskId = 0;
    int completeValue = 0;
    int targetValue = 0;
    int status = 0;

    void Members(engine::JsonMembers& json) {
        json("taskType", taskType);
        json("taskId", taskId);
        json("completeValue", completeValue);
        json("targetValue", targetValue);
        json("status", status);
    }
};

struct SoulRewardResult {
    int suc = 0;
    std::string msg;
    DateTime lastTime;

    void Members(engine::JsonMembers& json) {
        json("suc", suc);
        json("msg", msg);
        json("lastTime", DateArray{lastTime});
    }
};

}  // namespace duskvale
