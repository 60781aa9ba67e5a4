#pragma once
#include "engine/base/Json.h"

namespace duskvale::server {

struct Call;

// Gives the player a list of reward items of any kind. The changes still have to be sent.
void Grant(Call& call, const engine::Json& items);

}  // namespace duskvale::server
