#pragma once
#include <cstdint>

#include "game/framework/time/DateTime.h"

namespace duskvale::server {

class Player;

// When the player last took what his monsters' souls have produced; no date if he never did. Where the clock was
// set back since then, `now` takes its place for good.
DateTime LastSoulTime(Player& player, std::int64_t now);

}  // namespace duskvale::server
