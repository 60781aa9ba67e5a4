#pragma once
#include <cstdint>

#include "game/framework/time/DateTime.h"

namespace duskvale::server {

class Catalogue;
class Player;

// The daily challenge of that day, the same for all players; 0 when there is none.
int ChallengeOf(const Catalogue& catalogue, std::int64_t now);
// Of which day the player has won the reward last; no date for never.
DateTime LastChallengeReward(const Player& player);

}  // namespace duskvale::server
