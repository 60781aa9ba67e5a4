#pragma once
#include <cstdint>
#include <vector>

#include "game/protocol/records/RankRecords.h"

namespace duskvale::server {

class Catalogue;
class Database;
class Player;

RankResults ResultsOf(const Player& player, const Catalogue& catalogue);
// The steps of a computer player by that day of the week, 0 for Monday. He walks one floor a day, as people may.
int RivalSteps(const RankResults& results, int weekday);

// Players and computer players in the order of each leaderboard. It is made anew at each start, and lasts as long as
// the database is open.
void PrepareRanks(Database& database, const Catalogue& catalogue);
// For whoever's data have changed.
void NoteRanks(Database& database, const Player& player, const Catalogue& catalogue);
// The endless board, whose scores are those of the running week: made anew each day, and after a run.
void BeginEndlessDay(Database& database, const Catalogue& catalogue, std::int64_t now);
void NoteEndlessScore(Database& database, int player, int score);

struct Ranked {
    // Below 0 for a computer player.
    int player = 0;
    // In matches their MatchOrder.
    std::int64_t score = 0;
};
std::vector<Ranked> PlacesOf(Database& database, RankType board, int subType, int first, int count);
// His place from 0; nothing for who has none.
struct OwnPlace {
    int place = -1;
    Ranked ranked;
};
OwnPlace PlaceOf(Database& database, RankType board, int subType, int player);
// Those whose score is above `low` and not above `high`.
int CountBetween(Database& database, RankType board, int subType, std::int64_t low, std::int64_t high);

}  // namespace duskvale::server
