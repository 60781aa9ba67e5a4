#pragma once
#include <cstdint>

#include "game/framework/time/DateTime.h"

namespace duskvale::server {

class Catalogue;
class Player;

// The daily challenge of that day, the same for all players; 0 when there is none.
int ChallengeOf(const Catalogue& catalogue, std::int64_t now);
// Each day's is won once.
bool HasChallengeReward(const Player& player, int day);
void NoteChallengeReward(Player& player, int day);
// Now when he has won today's, no date otherwise.
DateTime ChallengeRewardTime(const Player& player, std::int64_t now);

}  // namespace duskvale::server
