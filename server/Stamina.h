#pragma once
#include <cstdint>

#include "game/protocol/records/LoginRecords.h"

namespace duskvale::server {

class Catalogue;
class Player;

// The stamina of a player, which recovers by one point an interval up to its maximum.
int StaminaNow(Player& player, const Catalogue& catalogue, std::int64_t now);
// Adds points, or takes them when negative. Points from rewards may pass the maximum.
void AddStamina(Player& player, const Catalogue& catalogue, std::int64_t now, int points);
// The record that the game reads.
HunHuoDataVo StaminaRecord(Player& player, const Catalogue& catalogue, std::int64_t now);

}  // namespace duskvale::server
