#pragma once
#include "engine/base/JsonFwd.h"

namespace duskvale::server {

class Catalogue;

// The rules with a sensible value for each setting that they leave out. Throws when one makes no sense, and says which.
engine::Json WholeRules(engine::Json rules);

// Throws when the server's rules name goods, cards, roles, chapters or offers that the tables lack.
void CheckRules(const Catalogue& catalogue);

}  // namespace duskvale::server
