#include "game/data/ServerRules.h"
#include "server/Catalogue.h"
#include "server/handlers/RoleInfo.h"
#include "server/matches/Computers.h"
#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

// The game as it is shipped: a newcomer can play every node of the first chapter, one after another.
TEST_F(ServerTest, TheShippedRulesCarryANewcomerThroughTheFirstChapter) {
    const engine::Json tables = ReadContent("config.json");
    engine::Json rules = ReadContent("server.json");
    rules["staminaMax"] = 1000;
    StartServer(tables, rules);
    Login();
    const std::size_t nodes = tables["chapterCfg"][0]["nodes"].size();
    EXPECT_GE(nodes, 6u);
    for (std::size_t node = 1; node <= nodes; ++node) {
        const engine::Json start = StartRun(static_cast<int>(node));
        ASSERT_FALSE(start.is_null()) << "node " << node;
        EXPECT_GT(start["roleInfos"][0]["maxHp"], 0);
        const auto over = Send("gameOver", Report(start, 1, 1));
        EXPECT_FALSE(Data(over, 30004)["cards"].empty()) << "node " << node;
        const auto paid = Send("nodeReward", {{"chapter", 1}, {"node", node}, {"difficult", 0}});
        EXPECT_FALSE(Data(paid, 30000).empty()) << "node " << node;
        // Whoever wins an old node again loses none of his way.
        Send("gameOver", Report(StartRun(1), 1, 1));
    }
    EXPECT_FALSE(StartRun(1, 1).is_null()) << "nightmare is open";
}

TEST(Computers, AreAMatchForThePlayersRole) {
    const Catalogue catalogue(ReadContent("config.json"), ReadContent("server.json"));
    for (int level = 1; level <= 10; ++level) {
        Matches::Entrant player;
        player.role.lv = level;
        const Matches::Entrant computer = ComputerFor(catalogue, player);
        EXPECT_NEAR(computer.role.lv, level, 1);
        EXPECT_EQ(computer.tier, 1);
        player.tier = 5;
        EXPECT_EQ(ComputerFor(catalogue, player).role.lv, 9) << "the best of all tiers";
    }

    Matches::Entrant player;
    player.role = RoleAt(catalogue, 1, 9);
    player.role.maxHp += 30;
    player.role.armor += 10;
    for (int i = 0; i < 10; ++i) {
        const StartRoleInfo computer = ComputerFor(catalogue, player).role;
        const StartRoleInfo bare = RoleAt(catalogue, computer.roleId, computer.lv);
        EXPECT_EQ(computer.maxHp, bare.maxHp + 30) << "as much as runes have brought the player";
        EXPECT_EQ(computer.nowHp, computer.maxHp);
        EXPECT_EQ(computer.armor, bare.armor + 10);
    }
}

TEST_F(ServerTest, RulesThatNameUnknownThingsAreRefused) {
    engine::Json rules = SmallRules();
    rules["newPlayer"]["cards"]["999"] = 1;
    EXPECT_THROW(GameServer((folder / "other.db").string(), SmallTables(), rules), std::runtime_error);
}

// Whoever got such a reward would never have it all.
TEST_F(ServerTest, ARewardGroupThatHoldsItselfIsRefused) {
    engine::Json rules = SmallRules();
    rules["rewardGroups"]["5"] = {{{"type", RewardType::Group}, {"id", 5}, {"num", 1}}};
    EXPECT_THROW(GameServer((folder / "other.db").string(), SmallTables(), rules), std::runtime_error);
}

TEST_F(ServerTest, SettingsThatAreLeftOutHaveSensibleValues) {
    const engine::Json shipped = ReadContent("server.json");
    engine::Json rules = SmallRules();
    for (const char* part : {"settings", "matches", "run"}) rules.erase(part);
    const engine::Json usual = engine::ToJson(engine::FromJson<ServerRules>(rules));
    for (const char* part : {"matches", "run"})
        for (const auto& [name, value] : usual[part].items())
            EXPECT_EQ(value, name == "computers" ? engine::Json::array() : shipped[part][name]) << name;
    EXPECT_EQ(usual["settings"]["pvpRounds"], shipped["settings"]["pvpRounds"]);
}

TEST_F(ServerTest, TheGameLearnsAllSettingsAlsoThoseThatItAloneKnows) {
    engine::Json rules = SmallRules();
    rules["settings"] = {{"adLimit", 7}, {"later", "x"}};
    StartServer(SmallTables(), rules);
    const engine::Json settings = Login()["cfg"];
    EXPECT_EQ(settings["adLimit"], 7);
    EXPECT_EQ(settings["hunHuoInterval"], 300);
    EXPECT_EQ(settings["later"], "x");
}

TEST_F(ServerTest, SettingsThatMakeNoSenseAreNamed) {
    struct Case {
        const char* path;
        engine::Json value;
        const char* named;
    };
    for (const auto& [path, value, named] :
         {Case{"/settings/pvpRounds", 0, "pvpRounds"},
          {"/matches/turnSeconds", "30", "turnSeconds"},
          {"/matches/tierStars", 1e300, "tierStars"},
          {"/staminaMax", -5, "staminaMax"},
          {"/settings/pvpOpenEnd", "noon", "pvpOpenEnd"},
          {"/update", {{"leastVersion", "2.4"}}, "update"},
          {"/update", {{"leastVersion", "1.new.0"}, {"address", "x"}}, "not a version: 1.new.0"},
          {"/update", {{"leastVersion", "2.4"}, {"address", "x"}}, "needs three numbers"},
          {"/run", 5, "run: expected an object"},
          {"/zones", nullptr, "zones"}}) {
        engine::Json rules = SmallRules();
        rules[engine::Json::json_pointer(path)] = value;
        try {
            GameServer((folder / "other.db").string(), SmallTables(), rules);
            ADD_FAILURE() << path;
        } catch (const std::runtime_error& error) {
            EXPECT_NE(std::string(error.what()).find(named), std::string::npos) << error.what();
        }
    }
}

}  // namespace
}  // namespace duskvale::server
