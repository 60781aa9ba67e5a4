#pragma once
#include <cstdint>

namespace duskvale {
struct MallGoodVo;
}

namespace duskvale::server {

class Player;

// How often the player has bought the offer within the period that its limit counts in.
int Bought(const Player& player, const MallGoodVo& offer, std::int64_t now);

}  // namespace duskvale::server
