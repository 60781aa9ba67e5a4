#pragma once
#include "game/data/config/Enums.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// What a run counts and remembers from step to step: an undone step takes it back.
struct RunCounts {
    // Whole turns of the run, and of the level.
    int stepCount = 0;
    int turnInLevel = 0;
    int exp = 0;
    // Right answers in a row.
    int questionCombo = 0;
    // The number that the latest card has got.
    int _idIndex = 0;
    MoveDir lastMove = MoveDir::None;
    // The cell that the role left on its last move.
    Cell roleLastPos{0, 0};
    // The card that was used last.
    CardPtr lastEffectCard;
};

}  // namespace duskvale
