#pragma once
#include <cstdint>

namespace duskvale {
enum class AdRewardType;
}

namespace duskvale::server {

class Player;

// How often the player has had that reward for an advertisement today.
int AdsToday(const Player& player, AdRewardType type, std::int64_t now);

}  // namespace duskvale::server
