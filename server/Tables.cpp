#include "server/Tables.h"

#include "server/Ranks.h"
#include "server/WeekScores.h"
#include "server/matches/Standings.h"

namespace duskvale::server {

void PrepareTables(Database& database, const Catalogue& catalogue) {
    PrepareWeekScores(database);
    PrepareMatchRecords(database);
    PrepareRanks(database, catalogue);
}

}  // namespace duskvale::server
