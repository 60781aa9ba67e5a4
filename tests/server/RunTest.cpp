#include <algorithm>

#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

TEST_F(ServerTest, AWonRunPaysUnlocksAndOpensTheNextNode) {
    Login();
    const engine::Json start = StartRun();
    EXPECT_EQ(start["roleInfos"][0]["maxHp"], 37) << "level 2, and the account's bonus";
    EXPECT_EQ(Data(Read(Get("sd/hunhuo")), 20011)["now"], 15);

    const auto over = Send("gameOver", Report(start, 1, 2));
    EXPECT_EQ(Codes(over), (std::vector<int>{20017, 20040, 20006, 20019, 20021, 30004}));
    EXPECT_EQ(Data(over, 20040)["data"], (engine::Json{{"2", 10 + 2 * 3 + 4}, {"3", 25}}));
    EXPECT_EQ(Data(over, 20006)["data"], engine::Json::parse("[[5, 2]]")) << "monster 777 does not exist";
    EXPECT_EQ(Data(over, 20019)["data"][0]["un"], 2);
    EXPECT_EQ(Data(over, 30004)["cards"], engine::Json::parse("[20, 21]"));
}

TEST_F(ServerTest, AReportThatComesTwiceCountsOnce) {
    Login();
    const engine::Json report = Report(StartRun(), 1, 2);
    const auto first = Send("gameOver", report);
    Restart();
    const auto second = Send("gameOver", report);
    EXPECT_EQ(Data(second, 30004), Data(first, 30004));
    EXPECT_EQ(Data(second, 20009)["data"]["2"], 20) << "whole blocks make up for an answer that was lost";
    EXPECT_EQ(second.back().event, 30004);
}

TEST_F(ServerTest, AVictoryCountsAfterAnotherDeviceHadTheLogin) {
    Login();
    const engine::Json report = Report(StartRun(), 1, 2);
    const std::string first = token;
    Login();
    StartRun();
    token = first;
    EXPECT_EQ(Codes(Send("gameOver", report)), std::vector<int>{999997});
    Login();
    const engine::Json result = Data(Send("gameOver", report), 30004);
    EXPECT_FALSE(result["reward"].empty());
    EXPECT_EQ(Data(Read(Get("sd/hunhuo")), 20011)["now"], 15) << "the other one's run was broken off";
}

TEST_F(ServerTest, TheRoleThatPlayedKeepsTheExperienceForItsNextLevel) {
    engine::Json tables = SmallTables();
    tables["roleUpgrade"] = {{"1", {{{"3", 1}}, {{"3", 40}}}}};
    server.reset();
    StartServer(tables, SmallRules());
    Login();
    // Runs bring 25 each; level 3 needs 40.
    for (const auto& [own, shared] : {std::pair{25, 0}, {40, 10}, {40, 35}}) {
        const engine::Json report = Report(StartRun(), 2, 2);
        Send("gameOver", report);
        const auto again = Send("gameOver", report);
        EXPECT_EQ(Data(again, 20014)["data"][0]["exp"], own);
        EXPECT_EQ(Data(again, 20009)["data"].value("3", 0), shared);
        const engine::Json shown = Data(again, 30004)["reward"];
        EXPECT_EQ(shown[1], (engine::Json{{"type", 3}, {"id", 3}, {"num", 25}})) << "the player sees all of it";
    }
    EXPECT_EQ(Data(Send("roleUpgrade", 1), 20015)["data"][0],
              (engine::Json{{"roleId", 1}, {"lv", 3}, {"exp", 0}, {"ss", 1}}));
}

TEST_F(ServerTest, ARunGrowsTheDeckFirstAndThenTheOtherCards) {
    // Which cards have a second level, and whose fragments come. The deck holds 1 and 7.
    for (const auto& [growing, fragments] : {std::pair<std::vector<int>, int>{{7, 9}, 107}, {{9}, 109}, {{}, 0}}) {
        engine::Json tables = SmallTables(), rules = SmallRules();
        tables["card"].push_back({{"id", 9}});
        for (const int card : {7, 9})
            tables["goods"].push_back({{"id", 100 + card}, {"goodsType", 9}, {"subType", card}});
        for (const int card : {1, 7, 9}) {
            const bool canGrow = std::find(growing.begin(), growing.end(), card) != growing.end();
            tables["cardUpgrade"][std::to_string(card)] = std::vector<engine::Json>(canGrow ? 2 : 1, {{"2", 1}});
        }
        rules["newPlayer"]["cards"]["9"] = 1;
        server.reset();
        StartServer(tables, rules);
        Login("owner of " + std::to_string(fragments));
        int got = 0;
        const engine::Json result = Data(Send("gameOver", Report(StartRun(), 1, 2)), 30004);
        for (const engine::Json& item : result["reward"])
            if (item["type"] == 9) got = item["id"];
        EXPECT_EQ(got, fragments);
    }
}

TEST_F(ServerTest, ALostRunPaysForThePassedLevelsAndAnAbandonedOneNothing) {
    Login();
    const auto died = Send("gameOver", Report(StartRun(), 2, 2));
    EXPECT_EQ(Data(died, 30004)["cards"], engine::Json::parse("[20]"));
    EXPECT_EQ(Data(died, 20040)["data"]["2"], 10 + 3 + 4);
    EXPECT_EQ(Data(died, 20019), nullptr);
    const auto quit = Send("gameOver", Report(StartRun(), 5, 1));
    EXPECT_EQ(Data(quit, 20040), nullptr);
    EXPECT_TRUE(Data(quit, 30004)["reward"].empty());
}

TEST_F(ServerTest, TheLastNodeOpensNightmareAndTheNextChapter) {
    Login();
    EXPECT_EQ(StartRun(2), nullptr) << "node 2 is still closed";
    Send("gameOver", Report(StartRun(1), 1, 2));
    const auto chapters = Data(Send("gameOver", Report(StartRun(2), 1, 1)), 20019)["data"];
    ASSERT_EQ(chapters.size(), 2u);
    EXPECT_EQ(chapters[0]["um"], 1);
    EXPECT_EQ(chapters[0]["un"], 1);
    EXPECT_EQ(chapters[1]["i"], 2);
    EXPECT_EQ(chapters[1]["un"], 1);
    // 20 points of stamina pay for 4 runs.
    for (const int difficulty : {1, 0}) {
        const engine::Json start = StartRun(1, difficulty);
        ASSERT_NE(start, nullptr);
        Send("gameOver", Report(start, 5, 1));
    }
    const auto tired =
        Send("gameStart", {{"gameMode", 1}, {"chapter", 1}, {"nodeNo", 1}, {"roleId", 1}, {"cardSet", 1}});
    EXPECT_EQ(Codes(tired), std::vector<int>{30002});
    EXPECT_EQ(tired[0].code, 703);
}

TEST_F(ServerTest, AChapterThatComesWithLaterTablesOpensForWhoeverHasWonTheOneBefore) {
    engine::Json tables = SmallTables();
    tables["chapterCfg"].erase(1);
    server.reset();
    StartServer(tables, SmallRules());
    Login();
    for (const int node : {1, 2}) Send("gameOver", Report(StartRun(node), 1, 2));
    Restart();
    Login();
    const engine::Json run = {{"gameMode", 1}, {"chapter", 2},        {"nodeNo", 1},
                              {"roleId", 1},   {"difficultyMode", 0}, {"cardSet", 1}};
    EXPECT_NE(Data(Send("gameStart", run), 30002), nullptr);
}

TEST_F(ServerTest, ANodesRewardIsGivenOnceAfterItsVictory) {
    Login();
    const engine::Json node = {{"chapter", 1}, {"node", 1}, {"difficult", 0}};
    EXPECT_NE(Send("nodeReward", node)[0].code, 0);
    Send("gameOver", Report(StartRun(), 1, 2));
    const auto paid = Send("nodeReward", node);
    EXPECT_EQ(Codes(paid), (std::vector<int>{20040, 20015, 20019, 20011, 30000}));
    EXPECT_EQ(Data(paid, 20040)["data"]["2"], 70);
    EXPECT_EQ(Data(paid, 20015)["data"][0]["roleId"], 2);
    for (const engine::Json& item : Data(paid, 30000))
        EXPECT_EQ(item["isEx"], 2) << "it is marked as a first victory's";
    EXPECT_EQ(Codes(Send("nodeReward", node)), std::vector<int>{20019});
}

TEST_F(ServerTest, ARepeatedRequestGetsItsFirstAnswer) {
    Login();
    const std::string body = R"({"gameMode":1,"chapter":1,"nodeNo":1,"roleId":1,"difficultyMode":0,"cardSet":1})";
    // Only so many answers are kept: the newest.
    for (int i = 0; i < 60; ++i) Post("guide", "1", "earlier-" + std::to_string(i));
    const std::string first = Post("gameStart", body, "id-1").body;
    EXPECT_EQ(Post("gameStart", body, "id-1").body, first);
    EXPECT_EQ(Data(Read(Get("sd/hunhuo")), 20011)["now"], 15) << "paid once";
    EXPECT_NE(Post("gameStart", body, "id-2").body, first);
}

TEST_F(ServerTest, FindsAreMarkedInTheirBlocks) {
    Login();
    EXPECT_EQ(Data(Send("achieveComplete", 84), 20002)["data"], engine::Json::parse("[84]"));
    EXPECT_EQ(Data(Send("jyPart", 3), 20004)["data"], engine::Json::parse("[3]"));
    EXPECT_EQ(Data(Send("soul", 9), 20006)["data"], engine::Json::parse("[[9, 1]]"));
    EXPECT_NE(Send("achieveComplete", 2)[0].code, 0) << "there is none of that id";
    const auto again = Send("soul", 9);
    EXPECT_EQ(again[0].code, 306);
    EXPECT_EQ(again[0].data, 9);
    const std::string bits = Data(Read(Get("sd/syncData")), 20001)["data"];
    EXPECT_EQ(bits.size(), 15u) << "one bit for each id up to 84";
}

}  // namespace
}  // namespace duskvale::server
