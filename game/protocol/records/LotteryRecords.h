#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/framework/time/DateTime.h"
#include "game/protocol/records/DateArray.h"
#include "game/protocol/records/RewardItemVo.h"

namespace duskvale {

// A player's draws.
struct UserLotteryVo {
    int userId = 0;
    int lotteryId = 0;
    DateTime lastDraw;
    int todayFree = 0;
    int drawCount = 0;
    int curCount = 0;

    void Members(engine::JsonMembers& json) {
        json("userId", userId);
        json("lotteryId", lotteryId);
        json("lastDraw", DateArray{lastDraw});
        json("todayFree", todayFree);
        json("drawCount", drawCount);
        json("curCount", curCount);
    }
};

struct LotteryData {
    int lotteryId = 0;
    int freeTimes = 0;
    DateTime begin;
    DateTime end;
    std::string remark;
    int maxCount = 0;
    std::shared_ptr<UserLotteryVo> userLotteryVo;

    void Members(engine::JsonMembers& json) {
        json("lotteryId", lotteryId);
        json("freeTimes", freeTimes);
        json("begin", DateArray{begin});
        json("end", DateArray{end});
        json("remark", remark);
        json("maxCount", maxCount);
        json("userLotteryVo", userLotteryVo);
    }
};

struct LotteryResult {
    std::vector<RewardItemVo> items;
    std::shared_ptr<UserLotteryVo> userLottery;

    void Members(engine::JsonMembers& json) {
        json("items", items);
        json("userLottery", userLottery);
    }
};

}  // namespace duskvale
