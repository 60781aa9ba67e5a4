#pragma once
#include <cstdint>
#include <vector>

#include "game/protocol/records/RankRecords.h"

namespace duskvale::server {

class Catalogue;
class Database;
class Player;

RankResults ResultsOf(const Player& player, const Catalogue& catalogue);
// 0 for who has no place on the board.
int ScoreOf(const RankResults& results, RankType board, int subType);

// Players and computer players in the order of each leaderboard. It is made anew at each start, and lasts as long as
// the database is open.
void PrepareRanks(Database& database, const Catalogue& catalogue);
// For whoever's data have changed.
void NoteRanks(Database& database, const Player& player, const Catalogue& catalogue);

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
