#pragma once

namespace duskvale::server {

struct Call;

// Whatever a player does that achievements or tasks ask for is counted here: adds to a counter of his account (see
// game/protocol/Counters.h) and tells the game, along with the tasks that it brings forward.
void Count(Call& call, const char* counter, int by = 1);

}  // namespace duskvale::server
