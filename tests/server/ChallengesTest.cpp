#include "engine/base/Clock.h"
#include "server/store/Sql.h"
#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

using engine::Json;

constexpr std::int64_t day = 24 * 3600 * 1000;

class ChallengesTest : public ServerTest {
  protected:
    ChallengesTest() {
        engine::Clock::Hold(noon);
        for (int id = 1; id <= 3; ++id) {
            tables["challengeCfg"].push_back({{"id", id},
                                              {"chapterId", 1},
                                              {"role", {{"roleId", id == 3 ? 0 : 2}}},
                                              {"rewards", {{{"type", 1}, {"id", 2}, {"num", 50}}}}});
        }
        tables["card"][0]["evaluate"] = 100;
        tables["rivals"] = Json::parse(R"([
            {"id": 4, "nickName": "1_2", "results": {"cards": 9000, "strength": 5, "steps": {"1": [30, 80], "2": [7]}}}])");
        rules["settings"]["challengeCost"] = 1;
        rules["newPlayer"]["user"]["nickName"] = "3_4";
        rules["newPlayer"]["chapters"]["2"] = Json::parse(R"({"i": 2, "um": 1, "un": 0, "nodes": []})");
        StartServer(tables, rules);
        Login();
    }
    ~ChallengesTest() override { engine::Clock::Reset(); }

    int Today() { return Data(Read(Get("sd/todayChallenge")), 10007); }
    Json Start(int challenge, int role) {
        return Data(Send("gameStart", {{"gameMode", 3}, {"chapter", 1}, {"nodeNo", challenge}, {"roleId", role}}),
                    30002);
    }
    Json StartToday() { return Start(Today(), Today() == 3 ? 1 : 2); }
    Json Finish(const Json& start, int overType) { return Data(Send("gameOver", Report(start, overType, 1)), 30004); }

    Json tables = SmallTables(), rules = SmallRules();
    const std::int64_t noon = 1'700'000'000'000 / day * day + day / 2;
};

TEST_F(ChallengesTest, TheFirstVictoryOfADayIsRewarded) {
    EXPECT_TRUE(Finish(StartToday(), 2)["reward"].empty()) << "lost";
    const Json won = Finish(StartToday(), 1);
    EXPECT_EQ(won["reward"][0]["num"], 50);
    EXPECT_FALSE(won["challengeTime"].is_null());
    EXPECT_TRUE(Finish(StartToday(), 1)["reward"].empty()) << "once a day";
    EXPECT_EQ(Login()["challengeTime"], won["challengeTime"]);

    const Json late = StartToday();
    engine::Clock::Hold(noon + day);
    EXPECT_TRUE(Finish(late, 1)["reward"].empty()) << "a report that comes late counts for its own day";
    const Json first = StartToday();
    engine::Clock::Hold(noon + 2 * day);
    const Json next = StartToday();
    EXPECT_FALSE(Finish(first, 1)["reward"].empty()) << "also after the next day's has begun";
    EXPECT_FALSE(Finish(next, 1)["reward"].empty());
}

TEST_F(ChallengesTest, AWrongCalendarTakesNoDaysReward) {
    const auto wins = [this](int days) {
        engine::Clock::Hold(noon + days * day);
        const bool isOpen = Login()["challengeTime"] == Login("new")["challengeTime"];
        Login();
        EXPECT_EQ(!Finish(StartToday(), 1)["reward"].empty(), isOpen) << "as the game was told";
        return isOpen;
    };
    EXPECT_TRUE(wins(0));
    EXPECT_TRUE(wins(30));
    EXPECT_FALSE(wins(0));
    EXPECT_TRUE(wins(1));
    EXPECT_FALSE(wins(30));
}

TEST_F(ChallengesTest, OlderFilesRememberTodaysReward) {
    const int player = Login()["userId"];
    const Json begun = StartToday();
    server.reset();
    {
        Database file((folder / "players.db").string());
        file.Run("UPDATE runs SET start = json_remove(start, '$.begun')");
        file.Run("UPDATE blocks SET data = json_set(data, '$.rewarded', ?) WHERE player = ? AND name = 'challenge'",
                 noon, player);
    }
    StartServer(tables, rules);
    EXPECT_NE(Login()["challengeTime"], Login("new")["challengeTime"]);
    Login();
    EXPECT_TRUE(Finish(begun, 1)["reward"].empty());
    EXPECT_TRUE(Finish(StartToday(), 1)["reward"].empty());
    engine::Clock::Hold(noon + day);
    EXPECT_FALSE(Finish(StartToday(), 1)["reward"].empty());
}

TEST_F(ChallengesTest, OnlyTodaysCanBePlayedAndByItsRole) {
    std::set<int> seen;
    for (int days = 0; days < 3; ++days) {
        engine::Clock::Hold(noon + days * day);
        const int today = Today();
        seen.insert(today);
        Login("ben");
        EXPECT_EQ(Today(), today) << "the same for all";
        Login();
        EXPECT_EQ(Start(today % 3 + 1, 1), nullptr);
        EXPECT_EQ(Start(today, 1) != nullptr, today == 3) << "role 2 is given, although nobody owns it";
        EXPECT_EQ(Start(today, 2) != nullptr, today != 3);
    }
    EXPECT_EQ(seen.size(), 3u);

    // With his own role, unless that is gone from the game.
    while (Today() != 3) engine::Clock::Advance(day);
    EXPECT_NE(Start(3, 1), nullptr);
    tables["role"].erase(0);
    rules["newPlayer"]["roles"] = {{"2", {{"roleId", 2}, {"lv", 1}}}};
    server.reset();
    StartServer(tables, rules);
    Login();
    EXPECT_EQ(Start(3, 1), nullptr);
}

// It begins with all the life that the trial allows, which is not the player's own.
TEST_F(ChallengesTest, APlayersOwnLifeDoesNotCount) {
    EXPECT_EQ(StartToday()["roleInfos"][0]["nowHp"], 0);
}

TEST_F(ChallengesTest, BoardsHoldPlayersAndTheComputersResults) {
    const auto ask = [this](int type, int chapter, int start) {
        return Data(
            Send("sd/rank", {{{"rankType", type}, {"subType", chapter}, {"start", start}, {"end", 9}, {"self", 1}}}),
            10006)[0];
    };
    const Json cards = ask(1, 0, 0);
    ASSERT_EQ(cards["list"].size(), 2u);
    EXPECT_EQ(cards["list"][0]["userId"], -4);
    EXPECT_EQ(cards["list"][0]["score"], 9000);
    EXPECT_EQ(cards["self"], cards["list"][1]);
    EXPECT_EQ(cards["self"]["ranking"], 1);
    EXPECT_EQ(ask(1, 0, 1)["list"].size(), 1u);
    engine::Clock::Hold(noon + day);
    EXPECT_EQ(ask(3, 0, 0)["list"][0]["score"], 117) << "three floors in three days";
    EXPECT_EQ(ask(4, 1, 0)["list"][0]["score"], 80);
    const Json unknown = ask(4, 9, 0);
    EXPECT_TRUE(unknown["list"].empty());
    EXPECT_FALSE(unknown.contains("self"));
}

}  // namespace
}  // namespace duskvale::server
