#pragma once

namespace duskvale::server {

class Catalogue;

// Throws when the server's rules name goods, cards, roles, chapters or offers that the tables lack.
void CheckRules(const Catalogue& catalogue);

}  // namespace duskvale::server
