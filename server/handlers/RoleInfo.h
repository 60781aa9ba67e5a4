#pragma once
#include "game/protocol/records/RunStart.h"

namespace duskvale::server {

class Catalogue;
class Player;

// What a profile has in common with a role that enters a run: how the player shows, and what all his roles gain.
StartRoleInfo Profile(const engine::Json& user);
// The numbers of the role alone at a level.
StartRoleInfo RoleAt(const Catalogue& catalogue, int role, int level);
// A role as it enters a run: its numbers at the player's level, the account's bonuses and the runes that it wears.
StartRoleInfo RoleInfo(const Player& player, const Catalogue& catalogue, int role);

}  // namespace duskvale::server
