#pragma once
#include "game/protocol/records/RunStart.h"

namespace duskvale {

// Completes the server's start record with what the stores know of the player. During a run the rules read no store;
// only RunStore looks up how many otherworld cards the player has.
GameStartResult WithPlayer(GameStartResult start);

}  // namespace duskvale
