#include "server/ranks/Ranks.h"

#include <algorithm>
#include <limits>

#include "game/data/config/CardVo.h"
#include "server/Calendar.h"
#include "server/Catalogue.h"
#include "server/matches/Standings.h"
#include "server/store/Player.h"
#include "server/store/Sql.h"

namespace duskvale::server {
namespace {

using engine::Json;

// What the player's cards are worth together, the better and higher the more.
int CardScore(const Player& player, const Catalogue& catalogue) {
    const auto& cards = catalogue.Table<CardVo>();
    int score = 0;
    for (const auto& [id, level] : player.All(Block::Cards).items())
        if (const CardVo* card = cards.Get(std::stoi(id))) score += card->evaluate * level.get<int>();
    return score;
}

int Strength(const Player& player) {
    constexpr int perAchievement = 50, perFragment = 30, perSoul = 20, perUpgrade = 10;
    const int achievements = static_cast<int>(player.All(Block::Achievements).size());
    const int fragments = static_cast<int>(player.All(Block::Fragments).size());
    int souls = 0, upgrades = 0;
    for (const Json& flags : player.All(Block::Monsters)) souls += (flags.get<int>() & soulFlag) != 0;
    for (const Json& level : player.All(Block::Cards)) upgrades += std::max(level.get<int>() - 1, 0);
    return perAchievement * achievements + perFragment * fragments + perSoul * souls + perUpgrade * upgrades;
}

void NoteScore(Database& database, RankType board, int subType, const Ranked& ranked) {
    database.Run(
        "INSERT INTO ranks VALUES (?, ?, ?, ?) ON CONFLICT DO UPDATE SET score = excluded.score"
        " WHERE score <> excluded.score",
        ranked.player, static_cast<int>(board), subType, ranked.score);
}

// No result ever falls back to 0.
void NoteResults(Database& database, int player, const RankResults& results) {
    const auto note = [&](RankType board, int subType, int score) {
        if (score > 0) NoteScore(database, board, subType, {player, score});
    };
    note(RankType::Cards, 0, results.cards);
    note(RankType::Strength, 0, results.strength);
    for (const auto& [chapter, steps] : results.steps)
        if (!steps.empty()) note(RankType::EndlessChapter, chapter, *std::max_element(steps.begin(), steps.end()));
}

}  // namespace

RankResults ResultsOf(const Player& player, const Catalogue& catalogue) {
    RankResults results;
    results.cards = CardScore(player, catalogue);
    results.strength = Strength(player);
    for (const auto& [chapter, record] : player.All(Block::Chapters).items())
        engine::FromJson(MemberOf(record, "sp"), results.steps[std::stoi(chapter)]);
    return results;
}

int RivalSteps(const RankResults& results, int weekday) {
    int sum = 0, floors = weekday + 1;
    for (const auto& [chapter, steps] : results.steps)
        for (auto floor = steps.begin(); floor != steps.end() && floors > 0; ++floor, --floors) sum += *floor;
    return sum;
}

void PrepareRanks(Database& database, const Catalogue& catalogue) {
    database.Run("PRAGMA temp_store = MEMORY");
    database.Run(
        "CREATE TEMP TABLE ranks (player INTEGER, board INTEGER, part INTEGER, score INTEGER,"
        " PRIMARY KEY (player, board, part)) WITHOUT ROWID");
    // Among equals people come before computers, and the older account first.
    database.Run("CREATE INDEX temp.rank_order ON ranks (board, part, score DESC, player < 0, abs(player))");
    Transaction transaction(database);
    std::vector<int> players;
    Statement ids = database.Prepare("SELECT player FROM blocks WHERE name = 'user'");
    while (ids.Step()) players.push_back(static_cast<int>(ids.Integer(0)));
    for (const int player : players) NoteRanks(database, Player(database, player), catalogue);
    for (const auto& [id, rival] : catalogue.Table<RivalVo>()) NoteResults(database, -id, rival.results);
    transaction.Commit();
}

void NoteRanks(Database& database, const Player& player, const Catalogue& catalogue) {
    if (const auto order = MatchOrder(player, catalogue))
        NoteScore(database, RankType::Match, 0, {player.Id(), *order});
    // Who has no name yet has not really begun.
    const Json& name = player.Get(Block::User, "nickName");
    if (name.is_string() && !name.get_ref<const std::string&>().empty())
        NoteResults(database, player.Id(), ResultsOf(player, catalogue));
}

void BeginEndlessDay(Database& database, const Catalogue& catalogue, std::int64_t now) {
    constexpr int board = static_cast<int>(RankType::Endless);
    Transaction transaction(database);
    database.Run("DELETE FROM ranks WHERE board = ?", board);
    database.Run("INSERT INTO ranks SELECT player, ?, 0, score FROM endless_weeks WHERE week = ? AND score > 0", board,
                 WeekOf(now));
    for (const auto& [id, rival] : catalogue.Table<RivalVo>())
        NoteEndlessScore(database, -id, RivalSteps(rival.results, WeekdayOf(now)));
    transaction.Commit();
}

void NoteEndlessScore(Database& database, int player, int score) {
    if (score > 0) NoteScore(database, RankType::Endless, 0, {player, score});
}

std::vector<Ranked> PlacesOf(Database& database, RankType board, int subType, int first, int count) {
    Statement rows = database.Prepare(
        "SELECT player, score FROM ranks WHERE board = ? AND part = ?"
        " ORDER BY score DESC, player < 0, abs(player) LIMIT ? OFFSET ?",
        static_cast<int>(board), subType, count, first);
    std::vector<Ranked> places;
    while (rows.Step()) places.push_back({static_cast<int>(rows.Integer(0)), rows.Integer(1)});
    return places;
}

OwnPlace PlaceOf(Database& database, RankType board, int subType, int player) {
    const int key = static_cast<int>(board);
    Statement own =
        database.Prepare("SELECT score FROM ranks WHERE player = ? AND board = ? AND part = ?", player, key, subType);
    if (!own.Step()) return {};
    const std::int64_t score = own.Integer(0);
    Statement equals = database.Prepare(
        "SELECT count(*) FROM ranks WHERE board = ? AND part = ? AND score = ? AND player > 0 AND player < ?", key,
        subType, score, player);
    equals.Step();
    const int better = CountBetween(database, board, subType, score, std::numeric_limits<std::int64_t>::max());
    return {better + static_cast<int>(equals.Integer(0)), {player, score}};
}

int CountBetween(Database& database, RankType board, int subType, std::int64_t low, std::int64_t high) {
    Statement rows =
        database.Prepare("SELECT count(*) FROM ranks WHERE board = ? AND part = ? AND score > ? AND score <= ?",
                         static_cast<int>(board), subType, low, high);
    rows.Step();
    return static_cast<int>(rows.Integer(0));
}

}  // namespace duskvale::server
