#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/base/JsonMembers.h"

namespace duskvale {

enum class RankType {
    // All cards, by rarity and level.
    Cards = 1,
    // All that the player has collected and strengthened.
    Strength = 2,
    // The running week's best runs on all endless floors together.
    Endless = 3,
    // The best run on the endless floors of one chapter, which is the sub-type.
    EndlessChapter = 4,
    Match = 5,
};

// What a player has reached, as far as leaderboards count it.
struct RankResults {
    int cards = 0;
    int strength = 0;
    // Chapter to the most steps on each of its endless floors.
    std::map<int, std::vector<int>> steps;

    void Members(engine::JsonMembers& json) {
        json("cards", cards);
        json("strength", strength);
        json("steps", steps);
    }
};

// A computer player of the table "rivals". What he has reached he has really played.
struct RivalVo {
    int id = 0;
    std::string nickName;
    int avatar = 0;
    int border = 0;
    // That he had played by then.
    int days = 0;
    RankResults results;

    int Id() const { return id; }
    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("nickName", nickName);
        json("avatar", avatar);
        json("border", border);
        json("days", days);
        json("results", results);
    }
};

// One place of a leaderboard.
struct RankVo {
    // Below 0 for a computer player.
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
