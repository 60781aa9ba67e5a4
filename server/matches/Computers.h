#pragma once
#include "server/matches/Matches.h"

namespace duskvale::server {

class Catalogue;

// A computer for a match against a player of that tier, by the server's rules.
Matches::Entrant ComputerOfTier(const Catalogue& catalogue, int tier);

}  // namespace duskvale::server
