#pragma once

namespace duskvale::server {

class Catalogue;
class Database;

// The tables of the database that requests use beside those of Accounts.
void PrepareTables(Database& database, const Catalogue& catalogue);

}  // namespace duskvale::server
