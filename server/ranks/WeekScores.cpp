#include "server/ranks/WeekScores.h"

#include <string>

#include "server/Calendar.h"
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
    database.Run(
        "CREATE TABLE IF NOT EXISTS endless_steps (player INTEGER NOT NULL REFERENCES players (id),"
        " week INTEGER NOT NULL, chapter INTEGER NOT NULL, floor INTEGER NOT NULL, steps INTEGER NOT NULL,"
        " PRIMARY KEY (player, week, chapter, floor)) WITHOUT ROWID");
}

void NoteWeekScore(Database& database, WeekBoard board, int player, const WeekScore& reached) {
    database.Run(("INSERT OR REPLACE INTO " + TableOf(board) + " VALUES (?, ?, ?)").c_str(), player, reached.week,
                 reached.score);
}

int NoteEndlessRun(const Call& call, int chapter, int floor, int steps) {
    const int player = call.player->Id(), week = WeekOf(call.now);
    call.database.Run(
        "INSERT INTO endless_steps VALUES (?, ?, ?, ?, ?)"
        " ON CONFLICT DO UPDATE SET steps = max(steps, excluded.steps)",
        player, week, chapter, floor, steps);
    // What stands already never falls: in an older file the running week has the best runs of all weeks.
    Statement sum = call.database.Prepare(
        "SELECT max(sum(steps), (SELECT ifnull(max(score), 0) FROM endless_weeks WHERE player = ?1 AND week = ?2))"
        " FROM endless_steps WHERE player = ?1 AND week = ?2",
        player, week);
    sum.Step();
    const int score = static_cast<int>(sum.Integer(0));
    NoteWeekScore(call.database, WeekBoard::Endless, player, {week, score});
    return score;
}

std::vector<WeekScore> WeekScoresOf(const Call& call, WeekBoard board) {
    std::vector<WeekScore> scores;
    Statement rows = call.database.Prepare(("SELECT week, score FROM " + TableOf(board) + " WHERE player = ?").c_str(),
                                           call.player->Id());
    while (rows.Step()) scores.push_back({static_cast<int>(rows.Integer(0)), static_cast<int>(rows.Integer(1))});
    return scores;
}

int PlaceAtEndOf(const Call& call, WeekBoard board, const WeekScore& own) {
    if (own.score <= 0) return 0;
    // Endless scores begin anew each week. In matches, whoever did not play in that week stood there with what he had
    // before, less the stars that each week costs.
    const bool isAnew = board == WeekBoard::Endless;
    const int since = isAnew ? own.week : 0, loss = isAnew ? 0 : call.catalogue.Rules().matches.weekStars;
    const std::string table = TableOf(board);
    Statement better = call.database.Prepare(
        ("SELECT count(*) FROM " + table + " AS one WHERE score > ?1 AND week BETWEEN ?4 AND ?2" +
         " AND score - (?2 - week) * ?3 > ?1 AND NOT EXISTS (SELECT 1 FROM " + table +
         " AS later WHERE later.player = one.player AND later.week > one.week AND later.week <= ?2)")
            .c_str(),
        own.score, own.week, loss, since);
    int place = 1 + (better.Step() ? static_cast<int>(better.Integer(0)) : 0);
    // The computer players of the leaderboards play no matches.
    if (board == WeekBoard::Matches) return place;
    constexpr int sunday = 6;
    for (const auto& [id, rival] : call.catalogue.Table<RivalVo>())
        place += RivalSteps(rival.results, sunday) > own.score;
    return place;
}

}  // namespace duskvale::server
