#pragma once
#include <memory>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/protocol/Kinds.h"

namespace duskvale {

// What the player did at a node of a chapter, at one difficulty.
struct ChapterNodeDataVo {
    int nodeNo = 0;
    int difficult = 0;
    // 1 once the reward is taken.
    int rewardState = 0;
    // The role and deck last used there.
    int roleId = 0;
    int cardSet = 0;

    void Members(engine::JsonMembers& json) {
        json("nodeNo", nodeNo);
        json("difficult", difficult);
        json("rewardState", rewardState);
        json("roleId", roleId);
        json("cardSet", cardSet);
    }
};

// A player's progress in a chapter.
struct ChapterDataVo {
    int chapterId = 0;
    // The highest difficulty reached, and the highest node open there.
    LevelDifficultyMode unlockMode = LevelDifficultyMode::Normal;
    int unlockNodeNo = 0;
    // The best run on each endless floor.
    std::vector<int> steps;
    std::vector<int> stars;
    // Open endless floors.
    int unlockEndlessLv = 0;
    std::vector<std::shared_ptr<ChapterNodeDataVo>> nodes;

    void Members(engine::JsonMembers& json) {
        json("i", chapterId);
        json("um", unlockMode);
        json("un", unlockNodeNo);
        json("sp", steps);
        json("sa", stars);
        json("el", unlockEndlessLv);
        json("nodes", nodes);
        if (json.IsReading()) std::erase(nodes, nullptr);
    }
};

}  // namespace duskvale
