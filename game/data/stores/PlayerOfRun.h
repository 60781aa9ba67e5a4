#pragma once
#include "game/protocol/records/RunStart.h"

namespace duskvale {

// Completes the server's start record with what the stores know of the player. Rules read no store during a run.
GameStartResult WithPlayer(GameStartResult start);

}  // namespace duskvale
