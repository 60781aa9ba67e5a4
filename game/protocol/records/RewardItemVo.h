#pragma once
#include <string>

#include "engine/base/JsonMembers.h"
#include "game/protocol/Kinds.h"

namespace duskvale {

// One reward: so many of a goods, a rune, a role ...
struct RewardItemVo {
    RewardType type = RewardType::None;
    int id = 0;
    int num = 0;
    // The reward is named by a preset (a rune of a certain make), not by its plain id.
    bool isPre = false;
    // Extra attributes of the item, such as a rune's quality.
    std::string att;
    // 1 for an extra reward on top of the usual ones, 2 for one that comes the first time only.
    int isEx = 0;

    void Members(engine::JsonMembers& json) {
        json("type", type);
        json("id", id);
        json("num", num);
        json("isPre", engine::Flag{isPre});
        json("att", att);
        json("isEx", isEx);
    }
};

}  // namespace duskvale
