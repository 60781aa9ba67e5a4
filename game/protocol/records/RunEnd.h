#pragma once
#include <string>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/framework/time/DateTime.h"
#include "game/protocol/records/DateArray.h"
#include "game/protocol/records/RewardItemVo.h"

namespace duskvale {

struct GameOverReq {
    int gameId = 0;
    int stepCount = 0;
    int mapLv = 0;
    // Packed text of the run's counters.
    std::string gameData;
    int overType = 0;
    int exp = 0;
    std::vector<int> unlockCard;
    std::vector<int> unlockMonster;

    void Members(engine::JsonMembers& json) {
        json("gameId", gameId);
        json("stepCount", stepCount);
        json("mapLv", mapLv);
        json("gameData", gameData);
        json("overType", overType);
        json("exp", exp);
        json("unlockCard", unlockCard);
        json("unlockMonster", unlockMonster);
    }
};

// What a run has brought.
struct GameOverResult {
    std::vector<int> monsters;
    std::vector<int> cards;
    std::vector<RewardItemVo> reward;
    // No date unless a daily challenge was won.
    DateTime challengeTime;

    void Members(engine::JsonMembers& json) {
        json("monsters", monsters);
        json("cards", cards);
        json("reward", reward);
        json("challengeTime", DateArray{challengeTime});
    }
};

}  // namespace duskvale
