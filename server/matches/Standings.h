#pragma once
#include <cstdint>
#include <optional>

#include "game/protocol/records/Envelopes.h"
#include "server/matches/Matches.h"
#include "server/ranks/WeekScores.h"

// What the server keeps of a player's matches: how he stands, and the last ones.
namespace duskvale::server {

class Catalogue;
class Database;
class Player;

UserPvpInfo StandingOf(const Player& player, Database& database, const Catalogue& catalogue, std::int64_t now);
// He was on that side of the match. Answers how he now stands in this week.
WeekScore NoteMatch(Player& player, Database& database, const Catalogue& catalogue, const Matches::Outcome& match,
                    int side, std::int64_t now);
// Keeps the best rank, and puts it into the standing.
void NoteRank(Player& player, UserPvpInfo& standing);

// Where so many stars of all tiers together are.
int TierOf(int stars, const Catalogue& catalogue);

// What ranks him among all players in every week, as each week costs all the same. Nothing before his first match.
std::optional<std::int64_t> MatchOrder(const Player& player, const Catalogue& catalogue);
// The same as the leaderboard shows it: the tier in thousands, and the stars.
int MatchScore(std::int64_t order, const Catalogue& catalogue, std::int64_t now);

// The last matches, the latest first.
VersionData<std::vector<UserPvpReportResult>> MatchReports(const Player& player);

// What was done in each of these matches. Too much to be among the player's own data, which every request reads.
void PrepareMatchRecords(Database& database);
// Null for one that is not kept.
engine::Json MatchRecord(Database& database, int player, int record);
// False after an update of the game, by whose rules or tables the match would take another course.
bool PlaysAsItDid(const engine::Json& record, const Catalogue& catalogue);

}  // namespace duskvale::server
