#pragma once
#include <array>
#include <vector>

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

}  // namespace duskvale
