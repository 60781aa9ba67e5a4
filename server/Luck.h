#pragma once

namespace duskvale::server {

// A number that no player can foresee, below `count` and not below 0.
int Luck(int count);

}  // namespace duskvale::server
