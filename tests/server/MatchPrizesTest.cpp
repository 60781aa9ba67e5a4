/*
 * Checks the letters with prizes that a finished week of matches brings. Reach logs players in,
 * stops the server, writes their stars straight into its database for the current week and starts
 * it again. A test then moves the held clock on by a week and reads the letters over HTTP. The
 * clock has to move between the two, as a week that goes on brings no letter.
 */
#include "engine/base/Clock.h"
#include "server/Calendar.h"
#include "server/ranks/WeekScores.h"
#include "server/store/Sql.h"
#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

using engine::Json;

class MatchPrizesTest : public ServerTest {
  protected:
    static constexpr std::int64_t week = 7 * 86'400'000;

    MatchPrizesTest() {
        engine::Clock::Hold(1'700'000'000'000);
        tables["goods"].push_back({{"id", 11}, {"goodsType", 11}, {"subType", 1}});
        rules["matches"] = {{"tierStars", 10}, {"weekStars", 5}};
        rules["matchTiers"] = Json::parse(R"([
            {"tier": 2, "title": "second", "goods": [{"type": 1, "id": 2, "num": 9}, {"type": 11, "id": 11, "num": 1}]},
            {"tier": 3, "title": "third", "goods": [{"type": 1, "id": 2, "num": 20}]}])");
    }
    ~MatchPrizesTest() override { engine::Clock::Reset(); }

    // In this week.
    void Reach(const std::map<std::string, int>& stars) {
        StartServer(tables, rules);
        std::map<int, int> players;
        // The login tells the player's number, under which his stars are stored.
        for (const auto& [user, reached] : stars) players[Login(user)["userId"]] = reached;
        // The server is down while the stars are written past it, and the one started below begins
        // with them.
        server.reset();
        Database database((folder / "players.db").string());
        for (const auto& [player, reached] : players)
            NoteWeekScore(database, WeekBoard::Matches, player, {WeekOf(engine::Clock::UnixMs()), reached});
        StartServer(tables, rules);
    }
    Json Letters(const std::string& user) {
        // Leaves this user logged in, so a Send after the call acts for him.
        Login(user);
        return Data(Read(Get("mail/list")), 20028);
    }
    std::string Titles(const std::string& user) {
        std::string titles;
        for (const Json& mail : Letters(user)) titles += mail["title"].get<std::string>() + " ";
        return titles;
    }

    Json tables = SmallTables(), rules = SmallRules();
};

TEST_F(MatchPrizesTest, BringALetterForTheTierAtTheEndOfTheWeek) {
    // With these rules 10 stars reach the second tier and 19 the third, while 9 stay in the first.
    Reach({{"ann", 10}, {"bob", 9}, {"cid", 19}});
    EXPECT_EQ(Titles("ann"), "") << "the week goes on";
    engine::Clock::Advance(week);
    Reach({{"ann", 25}});
    EXPECT_EQ(Titles("ann"), "second ") << "the stars of the next week change nothing";
    EXPECT_EQ(Titles("bob"), "") << "the first tier has no prize";
    EXPECT_EQ(Titles("cid"), "third ");

    const Json letter = Letters("ann")[0];
    EXPECT_EQ(Data(Send("mail/reward", Json::array({letter["id"]})), 30000).size(), 2u);
    EXPECT_EQ(Data(Send("mail/reward", Json::array({letter["id"]})), 30000), nullptr);
    // The letter must not be written anew for the same week once it is deleted.
    Send("mail/del", Json::array({letter["id"]}));
    EXPECT_EQ(Titles("ann"), "");
}

TEST_F(MatchPrizesTest, GiveAFrameOnlyOnce) {
    for (int i = 0; i < 2; ++i) {
        Reach({{"ann", 10}});
        engine::Clock::Advance(week);
    }
    const Json both = Letters("ann");
    ASSERT_EQ(both.size(), 2u);
    // Each letter holds two entries, but the second frame is left out: 2 + 1 = 3.
    EXPECT_EQ(Data(Send("mail/reward", Json::array({both[0]["id"], both[1]["id"]})), 30000).size(), 3u);
    EXPECT_EQ(Data(Read(Get("sd/syncData")), 20009)["data"]["11"], 1);

    Reach({{"ann", 10}});
    engine::Clock::Advance(week);
    for (const Json& mail : Letters("ann")) {
        if (mail["status"] != 0) continue;
        EXPECT_EQ(Data(Send("mail/reward", Json::array({mail["id"]})), 30000).size(), 1u) << "she has the frame";
    }
}

TEST_F(MatchPrizesTest, RankWhoHasPlayedAmongAll) {
    rules.erase("matchTiers");
    rules["matchWeek"] = Json::parse(R"([{"lastPlace": 1, "title": "first"}, {"lastPlace": 2, "title": "place"}])");
    Reach({{"idle", 17}, {"tired", 14}});
    engine::Clock::Advance(week);
    // The idle one has 12 left, the tired one 9.
    Reach({{"ann", 10}, {"bob", 9}, {"cid", 0}});
    // Those who do not play keep their places: idle with 12, ann with 10, then bob and tired with
    // 9. So ann is second and bob falls behind lastPlace 2, while idle gets no letter for a week
    // without a match.
    engine::Clock::Advance(week);
    EXPECT_EQ(Titles("ann"), "place ");
    EXPECT_EQ(Titles("bob"), "") << "the third";
    EXPECT_EQ(Titles("idle"), "first ") << "for the week before alone";
    EXPECT_EQ(Titles("cid"), "");
}

}  // namespace
}  // namespace duskvale::server
