#include "server/matches/Standings.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "game/rules/match/RulesVersion.h"
#include "server/Calendar.h"
#include "server/Catalogue.h"
#include "server/ranks/Ranks.h"
#include "server/store/Player.h"
#include "server/store/Sql.h"

namespace duskvale::server {
namespace {

using engine::Json;

constexpr const char *standingKey = "standing", *reportsKey = "reports", *versionKey = "version";
constexpr int tiers = 5;
constexpr int keptMatches = 10;

struct Tier {
    int tier = 0;
    int star = 0;
};

int StarsOfTier(const MatchRules& rules) {
    return rules.tierStars - 1;
}

// The first star of a tier follows the last one of the tier below.
Tier TierAndStar(int stars, const MatchRules& rules) {
    const int each = StarsOfTier(rules);
    const int tier = std::clamp((stars - 1) / each + 1, 1, tiers);
    return {tier, stars - (tier - 1) * each};
}

int Percent(int part, int all) {
    return all == 0 ? 0 : (100 * part + all / 2) / all;
}

std::vector<int> MostUsed(const std::map<int, int>& uses) {
    constexpr std::size_t most = 9;
    std::vector<std::pair<int, int>> cards(uses.begin(), uses.end());
    std::stable_sort(cards.begin(), cards.end(), [](const auto& a, const auto& b) { return a.second > b.second; });
    cards.resize(std::min(cards.size(), most));
    std::vector<int> ids;
    for (const auto& [card, count] : cards) ids.push_back(card);
    return ids;
}

UserPvpReportInfo Report(const Matches::Entrant& side) {
    UserPvpReportInfo report;
    report.tier = side.tier;
    report.star = side.star;
    report.roleId = side.role.roleId;
    report.maxHp = side.role.maxHp;
    report.armor = side.role.armor;
    report.avatar = side.role.avatar;
    report.avatarBorder = side.role.avatarBorder;
    report.nickName = side.role.nickName;
    report.cardIds = side.deck.cardId;
    return report;
}

struct Record {
    // Of all tiers together.
    int stars = 0;
    // Points that can save a star.
    int guard = 0;
    int won = 0, played = 0;
    int week = 0, wonInWeek = 0, playedInWeek = 0;
    // The one before in which he played, and the stars that the time since then has cost.
    int weekBefore = 0, cost = 0;
    int streak = 0, longestStreak = 0;
    int mostStars = 0, bestRank = 0;
    int lastRole = 0;
    CardSetNode lastDeck;
    std::map<int, int> uses;

    void Members(engine::JsonMembers& json) {
        json("stars", stars);
        json("guard", guard);
        json("won", won);
        json("played", played);
        json("week", week);
        json("wonInWeek", wonInWeek);
        json("playedInWeek", playedInWeek);
        json("weekBefore", weekBefore);
        json("cost", cost);
        json("streak", streak);
        json("longestStreak", longestStreak);
        json("mostStars", mostStars);
        json("bestRank", bestRank);
        json("lastRole", lastRole);
        json("lastDeck", lastDeck);
        json("uses", uses);
    }

    // A new week begins with fewer stars.
    void Begin(int now, const MatchRules& rules) {
        if (now < week && now >= weekBefore) {
            // The calendar was ahead.
            stars += std::exchange(cost, 0);
            week = weekBefore;
            wonInWeek = playedInWeek = 0;
        }
        if (now <= week) return;
        const std::int64_t weeks = week > 0 ? now - week : 0;
        cost = static_cast<int>(std::min<std::int64_t>(stars, weeks * rules.weekStars));
        stars -= cost;
        weekBefore = std::exchange(week, now);
        wonInWeek = playedInWeek = 0;
    }

    void Count(bool isWon, const MatchRules& rules) {
        ++played;
        ++playedInWeek;
        won += isWon;
        wonInWeek += isWon;
        streak = isWon ? streak + 1 : 0;
        longestStreak = std::max(longestStreak, streak);
        guard += rules.guard;
        const int toSave = rules.guardToSave, toRise = rules.guardToRise;
        if (isWon) {
            ++stars;
        } else if (stars > 0 && toSave > 0 && guard >= toSave) {
            guard -= toSave;
        } else {
            stars = std::max(stars - 1, 0);
        }
        if (toRise > 0 && guard >= toRise) {
            guard -= toRise;
            ++stars;
        }
        mostStars = std::max(mostStars, stars);
    }
};

Record RecordOf(const Json& stored, const MatchRules& rules, int week) {
    Record record;
    if (!stored.is_null()) engine::FromJson(stored, record);
    record.Begin(week, rules);
    return record;
}

// Between as many stars the share of all matches that he has won decides, in percent.
constexpr int shares = 101;

// The stars are those that a player would have had before the first week of all, so that they order players in every
// later one.
std::int64_t OrderOf(const Record& record, const MatchRules& rules) {
    const std::int64_t stars = record.stars + std::int64_t{record.week} * rules.weekStars;
    return stars * shares + Percent(record.won, record.played);
}

// Places among all players, and among those of the same tier. `own` is what the leaderboard ranks him by: since his
// last match, as with the others, or a new week would lift him over all who have not played in it either.
void Rank(std::int64_t own, int week, Database& database, const MatchRules& rules, UserPvpInfo& standing) {
    constexpr auto most = std::numeric_limits<std::int64_t>::max();
    const std::int64_t nextTier = std::int64_t{week} * rules.weekStars + standing.tier * StarsOfTier(rules) + 1;
    const std::int64_t tierEnd = standing.tier == tiers ? most : nextTier * shares - 1;
    standing.allRank = 1 + CountBetween(database, RankType::Match, 0, own, most);
    standing.tierRank = 1 + CountBetween(database, RankType::Match, 0, own, tierEnd);
}

// Of all that decides how a recorded match plays.
std::string PlayVersion(const Catalogue& catalogue) {
    return std::string(rulesVersion) + catalogue.TablesVersion();
}

void KeepRecord(Database& database, int player, int record, const PvpNetReconnectVo& match,
                const Catalogue& catalogue) {
    Json kept = engine::ToJson(match);
    kept[versionKey] = PlayVersion(catalogue);
    database.Run("INSERT OR REPLACE INTO match_records VALUES (?, ?, ?)", player, record, kept.dump());
    database.Run("DELETE FROM match_records WHERE player = ? AND record <= ?", player, record - keptMatches);
}

}  // namespace

UserPvpInfo StandingOf(const Player& player, Database& database, const Catalogue& catalogue, std::int64_t now) {
    const MatchRules& rules = catalogue.Rules().matches;
    const Record record = RecordOf(player.Get(Block::Matches, standingKey), rules, WeekOf(now));
    const Tier at = TierAndStar(record.stars, rules), best = TierAndStar(record.mostStars, rules);
    UserPvpInfo standing;
    standing.tier = at.tier;
    standing.star = at.star;
    standing.maxTier = best.tier;
    standing.maxStar = best.star;
    standing.winWeek = record.wonInWeek;
    standing.winTotal = record.won;
    standing.winWeekRate = Percent(record.wonInWeek, record.playedInWeek);
    standing.winRate = Percent(record.won, record.played);
    standing.winStreak = record.streak;
    standing.winMaxStreak = record.longestStreak;
    standing.exp = record.guard;
    standing.upgradeExp = rules.guardToRise;
    standing.lstRole = record.lastRole;
    standing.lstCardSet = record.lastDeck.id;
    if (record.played > 0) standing.lastCardSet = std::make_shared<CardSetNode>(record.lastDeck);
    standing.popularCards = MostUsed(record.uses);
    if (const auto own = MatchOrder(player, catalogue)) Rank(*own, record.week, database, rules, standing);
    standing.maxRank = record.bestRank;
    return standing;
}

WeekScore NoteMatch(Player& player, Database& database, const Catalogue& catalogue, const Matches::Outcome& match,
                    int side, std::int64_t now) {
    const auto mine = static_cast<std::size_t>(side);
    const Matches::Entrant& me = match.sides[mine];
    const bool isWon = match.winner == side;
    Record record = RecordOf(player.Get(Block::Matches, standingKey), catalogue.Rules().matches, WeekOf(now));
    record.Count(isWon, catalogue.Rules().matches);
    record.lastRole = me.role.roleId;
    record.lastDeck = me.deck;
    for (const int card : match.used[mine]) ++record.uses[card];
    player.Set(Block::Matches, standingKey, engine::ToJson(record));

    auto reports = MatchReports(player);
    ++reports.version;
    reports.data.insert(reports.data.begin(), {Report(me), Report(match.sides[1 - mine]), isWon, reports.version});
    reports.data.resize(std::min<std::size_t>(reports.data.size(), keptMatches));
    KeepRecord(database, player.Id(), reports.version, match.records[mine], catalogue);
    player.Set(Block::MatchReports, reportsKey, engine::ToJson(reports));
    return {record.week, record.stars};
}

void NoteRank(Player& player, UserPvpInfo& standing) {
    if (standing.maxRank > 0 && standing.maxRank <= standing.allRank) return;
    standing.maxRank = standing.allRank;
    Json record = player.Get(Block::Matches, standingKey);
    record["bestRank"] = standing.maxRank;
    player.Set(Block::Matches, standingKey, std::move(record));
}

int TierOf(int stars, const Catalogue& catalogue) {
    return TierAndStar(stars, catalogue.Rules().matches).tier;
}

std::optional<std::int64_t> MatchOrder(const Player& player, const Catalogue& catalogue) {
    const Json& stored = player.Get(Block::Matches, standingKey);
    if (IntOf(stored, "played") == 0) return std::nullopt;
    return OrderOf(engine::FromJson<Record>(stored), catalogue.Rules().matches);
}

int MatchScore(std::int64_t order, const Catalogue& catalogue, std::int64_t now) {
    const MatchRules& rules = catalogue.Rules().matches;
    const std::int64_t stars = order / shares - std::int64_t{WeekOf(now)} * rules.weekStars;
    const Tier at = TierAndStar(static_cast<int>(std::max<std::int64_t>(stars, 0)), rules);
    return 1000 * at.tier + at.star;
}

VersionData<std::vector<UserPvpReportResult>> MatchReports(const Player& player) {
    VersionData<std::vector<UserPvpReportResult>> reports;
    if (const Json& stored = player.Get(Block::MatchReports, reportsKey); !stored.is_null())
        engine::FromJson(stored, reports);
    return reports;
}

void PrepareMatchRecords(Database& database) {
    database.Run(
        "CREATE TABLE IF NOT EXISTS match_records (player INTEGER NOT NULL REFERENCES players (id),"
        " record INTEGER NOT NULL, data TEXT NOT NULL, PRIMARY KEY (player, record))");
}

Json MatchRecord(Database& database, int player, int record) {
    Statement row = database.Prepare("SELECT data FROM match_records WHERE player = ? AND record = ?", player, record);
    return row.Step() ? Json::parse(row.Text(0)) : Json();
}

bool PlaysAsItDid(const Json& record, const Catalogue& catalogue) {
    return MemberOf(record, versionKey) == PlayVersion(catalogue);
}

}  // namespace duskvale::server
