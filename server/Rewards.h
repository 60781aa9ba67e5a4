#pragma once
#include "engine/base/Json.h"

namespace duskvale::server {

class Player;
struct Call;

// Gives the player a list of reward items of any kind, and answers what he has got: in place of a reward group, what
// was drawn from it. The changes still have to be sent.
engine::Json Grant(Call& call, const engine::Json& items);

// The same with the whole answer: the changes, and the popup that shows what the player has got.
void Give(Call& call, const engine::Json& items);

// The list less the avatars and frames that the player has: one of each is enough.
engine::Json WithoutOwnedAdornments(const Player& player, const engine::Json& items);

}  // namespace duskvale::server
