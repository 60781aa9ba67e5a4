#pragma once
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/protocol/records/RewardItemVo.h"

namespace duskvale {

// The prizes of one rarity. All of them are equally likely.
struct LotteryTier {
    int weight = 0;
    std::vector<RewardItemVo> prizes;

    void Members(engine::JsonMembers& json) {
        json("weight", weight);
        json("prizes", prizes);
    }
};

// What can be drawn, and how often. The server draws by it, and the help page tells of it.
struct LotteryCfg {
    int id = 0;
    // A day.
    int freeTimes = 0;
    // After so many draws, a prize of the best tier has come at least once.
    int maxCount = 0;
    // By rarity, the most common first.
    std::vector<LotteryTier> tiers;

    int Id() const { return id; }
    int TotalWeight() const;
    // How often a prize of each tier is drawn, in percent, where none is promised.
    std::vector<float> GetRate() const;
    // How often one of the best tier comes in the long run, in percent, with the promised ones.
    float GetBestRate() const;

    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("freeTimes", freeTimes);
        json("maxCount", maxCount);
        json("tiers", tiers);
    }
};

}  // namespace duskvale
