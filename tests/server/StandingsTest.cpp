#include <gtest/gtest.h>

#include "server/Catalogue.h"
#include "server/matches/Standings.h"
#include "server/ranks/Ranks.h"
#include "server/store/Accounts.h"
#include "server/store/Player.h"
#include "server/store/Sql.h"
#include "server/store/Tables.h"

namespace duskvale::server {
namespace {

class StandingsTest : public testing::Test {
  protected:
    static constexpr std::int64_t dayMs = 86400000;

    StandingsTest() { PrepareTables(database, catalogue); }
    int NewPlayer(const char* name) { return *accounts.Find(3, name, "secret"); }
    // A match between the two; `used` are the winner's cards. Answers how he then stands.
    WeekScore Play(int winner, int loser, std::vector<int> used = {}) {
        WeekScore reached;
        Matches::Outcome match;
        match.winner = 1;
        match.used[1] = std::move(used);
        for (const int side : {0, 1}) {
            Matches::Entrant& entrant = match.sides[static_cast<std::size_t>(side)];
            entrant.role.userId = side == 1 ? winner : loser;
            entrant.role.roleId = 2 + side;
            entrant.role.nickName = side == 1 ? "winner" : "loser";
            entrant.deck.id = 4;
            entrant.deck.cardId = {7, 8};
            match.records[static_cast<std::size_t>(side)].startResult.seed = 100 + side;
        }
        for (const int side : {0, 1}) {
            Player player(database, match.sides[static_cast<std::size_t>(side)].role.userId);
            reached = NoteMatch(player, database, catalogue, match, side, now);
            player.Save();
            NoteRanks(database, player, catalogue);
        }
        return reached;
    }
    UserPvpInfo Of(int player) { return StandingOf(Player(database, player), database, catalogue, now); }

    Database database{":memory:"};
    Accounts accounts{database};
    const Catalogue catalogue{engine::Json::object(), engine::Json::parse(R"({"matches": {
        "tierStars": 10, "weekStars": 5, "guard": 50, "guardToSave": 200, "guardToRise": 300}})")};
    const int ann = NewPlayer("ann"), bob = NewPlayer("bob"), cid = NewPlayer("cid");
    std::int64_t now = 1'700'000'000'000;
};

TEST_F(StandingsTest, TiersRiseAndFall) {
    EXPECT_EQ(Of(ann).tier, 1);
    EXPECT_EQ(Of(ann).allRank, 0) << "who has not played has no place";
    // After so many wins: the tier, the star, and the points; each sixth win brings a star more.
    for (const auto& [wins, tier, star, exp] :
         {std::array{1, 1, 1, 50}, {5, 1, 5, 250}, {6, 1, 7, 0}, {8, 1, 9, 100}, {9, 2, 1, 150}}) {
        while (Of(ann).winTotal < wins) Play(ann, bob);
        EXPECT_EQ(Of(ann).tier, tier) << wins;
        EXPECT_EQ(Of(ann).star, star) << wins;
        EXPECT_EQ(Of(ann).exp, exp) << wins;
    }
    Play(cid, ann);
    EXPECT_EQ(Of(ann).star, 1) << "200 points save a star";
    EXPECT_EQ(Of(ann).exp, 0);
    Play(cid, ann);
    EXPECT_EQ(Of(ann).tier, 1);
    EXPECT_EQ(Of(ann).star, 9);
    EXPECT_EQ(Of(ann).maxTier, 2);
    EXPECT_EQ(Of(ann).maxStar, 1);
    EXPECT_EQ(Of(bob).star, 0) << "nobody falls out of the first tier";
    Play(cid, bob);
    EXPECT_EQ(Of(bob).exp, 200) << "and who has no star keeps his points";
}

TEST_F(StandingsTest, CountsWhatAPlayerHasDone) {
    Play(ann, bob, {8, 7, 8});
    Play(ann, cid, {9, 7, 8});
    Play(bob, ann);
    const UserPvpInfo standing = Of(ann);
    EXPECT_EQ(standing.winTotal, 2);
    EXPECT_EQ(standing.winRate, 67);
    EXPECT_EQ(standing.winStreak, 0);
    EXPECT_EQ(standing.winMaxStreak, 2);
    EXPECT_EQ(standing.popularCards, (std::vector{8, 7, 9}));
    EXPECT_EQ(standing.lstRole, 2);
    EXPECT_EQ(standing.lstCardSet, 4);
    EXPECT_EQ(standing.lastCardSet->cardId, (std::vector{7, 8}));
    EXPECT_EQ(standing.allRank, 1);
    EXPECT_EQ(Of(cid).allRank, 3);
    EXPECT_EQ(MatchScore(*MatchOrder(Player(database, ann), catalogue), catalogue, now), 1001);

    now += 7 * dayMs;
    EXPECT_EQ(Of(ann).winWeek, 0);
    EXPECT_EQ(Of(ann).winTotal, 2);
    EXPECT_EQ(Of(ann).star, 0) << "a week costs stars";
    EXPECT_EQ(Of(cid).allRank, 3) << "and lifts nobody over the others";
    EXPECT_EQ(Of(cid).tierRank, 3);
}

TEST_F(StandingsTest, ACalendarThatWasAheadTakesNothing) {
    for (int i = 0; i < 7; ++i) Play(ann, bob);
    const int week = Play(ann, bob).week;
    // Nine stars, and one more for each victory. Her points bring another with the fourth.
    const struct {
        int weeks, stars;
    } moves[] = {{4, 0 + 1}, {0, 9 + 2}, {1, 9 + 3 - 5}, {0, 9 + 4 + 1}, {1, 9 + 5 + 1 - 5}};
    const std::int64_t today = now;
    for (const auto& move : moves) {
        SCOPED_TRACE(move.weeks);
        now = today + move.weeks * 7 * dayMs;
        const WeekScore reached = Play(ann, bob);
        EXPECT_EQ(reached.week, week + move.weeks) << "whose prize is to be won";
        EXPECT_EQ(reached.score, move.stars);
    }
}

TEST_F(StandingsTest, TheShareOfVictoriesDecidesBetweenAsManyStars) {
    Play(ann, cid);
    Play(bob, cid);
    EXPECT_EQ(Of(ann).allRank, 1);
    EXPECT_EQ(Of(bob).allRank, 1);
    Play(cid, ann);
    Play(ann, cid);
    EXPECT_EQ(Of(ann).star, Of(bob).star);
    EXPECT_EQ(Of(bob).allRank, 1);
    EXPECT_EQ(Of(ann).allRank, 2);
    EXPECT_EQ(Of(ann).tierRank, 2);
    EXPECT_EQ(MatchScore(*MatchOrder(Player(database, ann), catalogue), catalogue, now), 1001);
}

TEST_F(StandingsTest, KeepsTheLastMatchesOfBothSides) {
    for (int i = 0; i < 11; ++i) Play(bob, ann);
    Play(ann, bob);
    const auto reports = MatchReports(Player(database, bob));
    EXPECT_EQ(reports.version, 12);
    ASSERT_EQ(reports.data.size(), 10u);
    EXPECT_FALSE(reports.data[0].win);
    EXPECT_TRUE(reports.data[1].win);
    EXPECT_EQ(reports.data[0].op.nickName, "winner");
    EXPECT_EQ(reports.data[0].me.nickName, "loser");
    EXPECT_EQ(reports.data[0].op.roleId, 3);
    EXPECT_EQ(reports.data[0].op.cardIds, (std::vector{7, 8}));

    // What was done is kept as long as its report, and for its players alone.
    for (const UserPvpReportResult& report : reports.data)
        EXPECT_EQ(MatchRecord(database, bob, report.record)["startResult"]["seed"], report.win ? 101 : 100);
    EXPECT_TRUE(MatchRecord(database, bob, reports.data.back().record - 1).is_null());
    EXPECT_TRUE(MatchRecord(database, cid, reports.data[0].record).is_null());
}

}  // namespace
}  // namespace duskvale::server
