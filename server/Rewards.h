#pragma once
#include <vector>

#include "engine/base/Json.h"

namespace duskvale {
struct RewardItemVo;
}

namespace duskvale::server {

class Player;
struct Call;

// Rewards of a table as they are written there, and sent: what is usual is left out.
engine::Json Written(const std::vector<RewardItemVo>& items);

// Gives the player a list of reward items of any kind, and answers what he has got: in place of a reward group, what
// was drawn from it. The changes still have to be sent.
engine::Json Grant(Call& call, const engine::Json& items);

// The same with the whole answer: the changes, and the popup that shows what the player has got.
void Give(Call& call, const engine::Json& items);

// The list less the avatars and frames that the player has: one of each is enough.
std::vector<RewardItemVo> WithoutOwnedAdornments(const Player& player, std::vector<RewardItemVo> items);

}  // namespace duskvale::server
