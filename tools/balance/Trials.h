#pragma once

namespace duskvale::server {
class Catalogue;
}

namespace duskvale::balance {

// Prints how often each kind of player wins the daily challenges.
void Trials(const server::Catalogue& catalogue, int firstSeed, int runs, int processes);

}  // namespace duskvale::balance
