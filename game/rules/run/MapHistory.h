#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// The board before a step, so that the step can be undone.
struct MapHistory {
    std::array<std::array<CardPtr, 4>, 4> datas;
    // Cards that act while off the board.
    std::vector<CardPtr> hideCards;
    // Draws that the run's generator had made.
    int randomState = 0;
    int stepCount = 0;
};

// The state of the local player's role alone, which a time capsule keeps.
struct BackData {
    int MaxHp = 0;
    int NowHp = 0;
    int Armor = 0;
    // The tags as a JSON text, without the capsule itself.
    std::string TagJson;
    // The same tags as objects. The text leaves out what their classes do not save.
    std::vector<TagPtr> tags;

    static BackData BackUp();
    void RollBack() const;

    void Members(engine::JsonMembers& json) {
        json("mh", MaxHp);
        json("nh", NowHp);
        json("a", Armor);
        json("t", TagJson);
    }
};

}  // namespace duskvale
