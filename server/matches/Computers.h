#pragma once
#include "server/matches/Matches.h"

namespace duskvale::server {

class Catalogue;

// One that stands where the player stands, and is as strong as his tier, his role's level and his runes ask for, by the
// server's rules.
Matches::Entrant ComputerFor(const Catalogue& catalogue, const Matches::Entrant& player);

}  // namespace duskvale::server
