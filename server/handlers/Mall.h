#pragma once
#include <cstdint>
#include <vector>

#include "game/protocol/records/RewardItemVo.h"

namespace duskvale {
struct MallGoodVo;
}

namespace duskvale::server {

struct Call;
class Player;

// How often the player has bought the offer within the period that its limit counts in.
int Bought(const Player& player, const MallGoodVo& offer, std::int64_t now);

// What the player's daily offers have brought since the last time, a list for each share. Each comes once.
std::vector<std::vector<RewardItemVo>> TakeDueShares(Call& call);

}  // namespace duskvale::server
