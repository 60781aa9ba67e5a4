#pragma once
#include <optional>
#include <string>

#include "game/protocol/records/PvpRecords.h"
#include "game/rules/run/PlayerAction.h"

namespace duskvale {

// How a match tells what its players do. `at` is where a move has led, or the first card that was struck.
PvpActionVo ToMessage(const PlayerAction& action, Cell at);
// To be asked when the action is to be played, since places are meant as they are then. None for what cannot be right.
std::optional<PlayerAction> FromMessage(const PvpActionVo& message);

PlayerStateVo StateOf(const RoleCard& role);
// How the running match stands: the board, the roles and the luck that has been used. To be asked while nothing moves;
// it is then equal on all sides that play the same match.
std::string MatchDigest();

}  // namespace duskvale
