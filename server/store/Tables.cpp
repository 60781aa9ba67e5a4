#include "server/store/Tables.h"

#include "server/matches/Standings.h"
#include "server/ranks/Ranks.h"
#include "server/ranks/WeekScores.h"

namespace duskvale::server {

void PrepareTables(Database& database, const Catalogue& catalogue) {
    PrepareWeekScores(database);
    PrepareMatchRecords(database);
    PrepareRanks(database, catalogue);
}

}  // namespace duskvale::server
