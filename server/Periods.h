#pragma once
#include "engine/base/Json.h"

namespace duskvale::server {

// An entry that counts what the player had within a period: a day, a month, a shop's stock. It remembers earlier ones,
// so that a clock that is set forward and back again gives nothing twice.
int CountIn(const engine::Json& entry, int period);
void AddTo(engine::Json& entry, int period, int count = 1);

}  // namespace duskvale::server
