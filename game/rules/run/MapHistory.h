#pragma once
#include <any>
#include <array>
#include <vector>

#include "game/rules/Fwd.h"
#include "game/rules/run/DeckQueue.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/RunCounts.h"
#include "game/rules/run/TurnTempData.h"

namespace duskvale {

// The run before a step, so that the step can be undone.
struct MapHistory {
    std::array<std::array<CardPtr, 4>, 4> datas;
    // Cards that act while off the board.
    std::vector<CardPtr> hideCards;
    // Draws that the run's generator had made.
    int randomState = 0;
    RunCounts counts;
    GameData statistics;
    TurnTempData::Marks turnMarks;
    DeckQueue deck;
    // What the game mode needs besides; see BaseMapData::ModeState.
    std::any mode;
};

}  // namespace duskvale
