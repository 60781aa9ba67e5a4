#pragma once
#include <map>

#include "tools/balance/Journey.h"

namespace duskvale::server {
class Catalogue;
}

namespace duskvale::balance {

// Prints how far players come on each endless floor with what they own when they reach its chapter's last node.
void Floors(const server::Catalogue& catalogue, const std::map<Place, Belongings>& owned, int runs, int processes);

}  // namespace duskvale::balance
