#include "server/ranks/WeekScores.h"

#include <string>

#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/ranks/Ranks.h"
#include "server/store/Player.h"
#include "server/store/Sql.h"

namespace duskvale::server {
namespace {

std::string TableOf(WeekBoard board) {
    return board == WeekBoard::Endless ? "endless_weeks" : "match_weeks";
}

}  // namespace

void PrepareWeekScores(Database& database) {
    for (const auto& [board, index] :
         {std::pair{WeekBoard::Endless, "endless_scores"}, {WeekBoard::Matches, "match_scores"}}) {
        const std::string table = TableOf(board);
        database.Run(("CREATE TABLE IF NOT EXISTS " + table +
                      " (player INTEGER NOT NULL REFERENCES players (id), week INTEGER NOT NULL,"
                      " score INTEGER NOT NULL, PRIMARY KEY (player, week)) WITHOUT ROWID")
                         .c_str());
        database.Run(
            ("CREATE INDEX IF NOT EXISTS " + std::string(index) + " ON " + table + " (score, week, player)").c_str());
    }
    // Older files have them among each player's own data, of matches only the last week.
    Transaction transaction(database);
    database.Run(
        "INSERT OR IGNORE INTO endless_weeks SELECT player, CAST(key AS INTEGER), value"
        " FROM blocks, json_each(blocks.data) WHERE name = 'endlessWeeks'");
    database.Run("DELETE FROM blocks WHERE name = 'endlessWeeks'");
    database.Run(
        "INSERT OR IGNORE INTO match_weeks SELECT player, data ->> '$.standing.week', data ->> '$.standing.stars'"
        " FROM blocks WHERE name = 'matches' AND data ->> '$.standing.week' > 0");
    transaction.Commit();
}

void NoteWeekScore(Database& database, WeekBoard board, int player, const WeekScore& reached) {
    database.Run(("INSERT OR REPLACE INTO " + TableOf(board) + " VALUES (?, ?, ?)").c_str(), player, reached.week,
                 reached.score);
}

std::vector<WeekScore> WeekScoresOf(const Call& call, WeekBoard board) {
    std::vector<WeekScore> scores;
    Statement rows = call.database.Prepare(("SELECT week, score FROM " + TableOf(board) + " WHERE player = ?").c_str(),
                                           call.player->Id());
    while (rows.Step()) scores.push_back({static_cast<int>(rows.Integer(0)), static_cast<int>(rows.Integer(1))});
    return scores;
}

// Whoever did not play in that week stood there with what he had before, less the stars that each week costs.
int PlaceAtEndOf(const Call& call, WeekBoard board, const WeekScore& own) {
    if (own.score <= 0) return 0;
    const std::string table = TableOf(board);
    const int loss = board == WeekBoard::Matches ? call.catalogue.Rules().matches.weekStars : 0;
    Statement better = call.database.Prepare(
        ("SELECT count(*) FROM " + table + " AS one WHERE score > ?1 AND week <= ?2 AND score - (?2 - week) * ?3 > ?1" +
         " AND NOT EXISTS (SELECT 1 FROM " + table +
         " AS later WHERE later.player = one.player AND later.week > one.week AND later.week <= ?2)")
            .c_str(),
        own.score, own.week, loss);
    int place = 1 + (better.Step() ? static_cast<int>(better.Integer(0)) : 0);
    // The computer players of the leaderboards play no matches.
    if (board == WeekBoard::Matches) return place;
    for (const auto& [id, rival] : call.catalogue.Table<RivalVo>())
        place += ScoreOf(rival.results, RankType::Endless, 0) > own.score;
    return place;
}

}  // namespace duskvale::server
