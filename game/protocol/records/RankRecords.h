#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/base/JsonMembers.h"

namespace duskvale {

// One place of a leaderboard.
struct RankVo {
    int userId = 0;
    int avatar = 0;
    int border = 0;
    int ranking = 0;
    std::string nickName;
    int score = 0;
    bool received = false;

    void Members(engine::JsonMembers& json) {
        json("userId", userId);
        json("avatar", avatar);
        json("border", border);
        json("ranking", ranking);
        json("nickName", nickName);
        json("score", score);
        json("received", received);
    }
};

// A piece of a leaderboard, and the player's own place.
struct RankResultInfo {
    // When it arrived, in seconds of the clock that only grows.
    double createTime = engine::Clock::MonotonicMs() / 1000.0;
    int rankType = 0;
    int subType = 0;
    std::vector<RankVo> list;
    std::shared_ptr<RankVo> self;
    int start = 0;
    int end = 0;

    void Members(engine::JsonMembers& json) {
        json("rankType", rankType);
        json("subType", subType);
        json("list", list);
        json("self", self);
        json("start", start);
        json("end", end);
    }
};

}  // namespace duskvale
