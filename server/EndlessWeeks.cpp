#include "server/EndlessWeeks.h"

#include "server/Calendar.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Player.h"
#include "server/Ranks.h"
#include "server/Sql.h"

namespace duskvale::server {

void PrepareEndlessWeeks(Database& database) {
    database.Run(
        "CREATE TABLE IF NOT EXISTS endless_weeks (player INTEGER NOT NULL REFERENCES players (id),"
        " week INTEGER NOT NULL, score INTEGER NOT NULL, PRIMARY KEY (player, week)) WITHOUT ROWID");
    database.Run("CREATE INDEX IF NOT EXISTS endless_scores ON endless_weeks (score, week, player)");
    // Older files have them among each player's own data.
    Transaction transaction(database);
    database.Run(
        "INSERT OR IGNORE INTO endless_weeks SELECT player, CAST(key AS INTEGER), value"
        " FROM blocks, json_each(blocks.data) WHERE name = 'endlessWeeks'");
    database.Run("DELETE FROM blocks WHERE name = 'endlessWeeks'");
    transaction.Commit();
}

void NoteEndlessWeek(const Call& call) {
    const int score = ScoreOf(ResultsOf(*call.player, call.catalogue), RankType::Endless, 0);
    call.database.Run("INSERT OR REPLACE INTO endless_weeks VALUES (?, ?, ?)", call.player->Id(), WeekOf(call.now),
                      score);
}

std::vector<int> EndlessWeeksOf(const Call& call) {
    std::vector<int> weeks;
    Statement rows = call.database.Prepare("SELECT week FROM endless_weeks WHERE player = ?", call.player->Id());
    while (rows.Step()) weeks.push_back(static_cast<int>(rows.Integer(0)));
    return weeks;
}

// Best runs only get better, so the highest score up to a week is the one that stood at its end.
int EndlessPlace(const Call& call, int week) {
    Statement own = call.database.Prepare("SELECT max(score) FROM endless_weeks WHERE player = ? AND week <= ?",
                                          call.player->Id(), week);
    const std::int64_t score = own.Step() ? own.Integer(0) : 0;
    if (score <= 0) return 0;
    Statement better = call.database.Prepare(
        "SELECT count(DISTINCT player) FROM endless_weeks WHERE score > ? AND week <= ?", score, week);
    int place = 1 + (better.Step() ? static_cast<int>(better.Integer(0)) : 0);
    for (const engine::Json& row : call.catalogue.Table("rivals"))
        place += ScoreOf(engine::FromJson<RivalVo>(row).results, RankType::Endless, 0) > score;
    return place;
}

}  // namespace duskvale::server
