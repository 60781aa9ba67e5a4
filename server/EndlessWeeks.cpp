#include "server/EndlessWeeks.h"

#include <algorithm>

#include "server/Calendar.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Player.h"
#include "server/Ranks.h"
#include "server/Sql.h"

namespace duskvale::server {
namespace {

// Best runs only get better, so the highest mark up to then is the one that stood.
int ScoreAt(const Player& player, int week) {
    int score = 0;
    for (const auto& [noted, mark] : player.All(Block::EndlessWeeks).items())
        if (std::stoi(noted) <= week) score = std::max(score, mark.get<int>());
    return score;
}

}  // namespace

void NoteEndlessWeek(Player& player, const Catalogue& catalogue, std::int64_t now) {
    player.Set(Block::EndlessWeeks, WeekOf(now), ScoreOf(ResultsOf(player, catalogue), RankType::Endless, 0));
}

int EndlessPlace(const Call& call, int week) {
    const int own = ScoreAt(*call.player, week);
    if (own <= 0) return 0;
    int place = 1;
    Statement ids = call.database.Prepare("SELECT player FROM blocks WHERE name = 'endlessWeeks'");
    while (ids.Step()) place += ScoreAt(Player(call.database, static_cast<int>(ids.Integer(0))), week) > own;
    for (const engine::Json& row : call.catalogue.Table("rivals"))
        place += ScoreOf(engine::FromJson<RivalVo>(row).results, RankType::Endless, 0) > own;
    return place;
}

}  // namespace duskvale::server
