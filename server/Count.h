#pragma once

namespace duskvale::server {

struct Call;

// Adds to a counter of the player's account (see game/protocol/Counters.h) and tells the game, which may find an
// achievement in it.
void Count(Call& call, const char* counter, int by);

}  // namespace duskvale::server
