#pragma once

namespace duskvale::server {
class Catalogue;
}

namespace duskvale::balance {

// Prints the table of the computer players on the leaderboards. Each has played for some days, up to `days`, and then
// the endless floors that are open to him.
void Rivals(const server::Catalogue& catalogue, int players, int days, int processes);

}  // namespace duskvale::balance
