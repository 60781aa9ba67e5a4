#pragma once

namespace duskvale::server {

class Catalogue;

// Throws when nobody could play by the server's rules, or when they name what the tables lack.
void CheckRules(const Catalogue& catalogue);

}  // namespace duskvale::server
