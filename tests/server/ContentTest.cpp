#include <fstream>

#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

engine::Json ReadContent(const std::string& name) {
    std::ifstream file("content/" + name);
    return engine::Json::parse(file);
}

// The game as it is shipped: a newcomer can play every node of the first chapter, one after another.
TEST_F(ServerTest, TheShippedRulesCarryANewcomerThroughTheFirstChapter) {
    const engine::Json tables = ReadContent("config.json");
    engine::Json rules = ReadContent("server.json");
    rules["staminaMax"] = 1000;
    StartServer(tables, rules);
    http = std::make_unique<httplib::Client>(server->Address().substr(0, server->Address().find("/server/")));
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
    }
    EXPECT_FALSE(StartRun(1, 1).is_null()) << "nightmare is open";
}

TEST_F(ServerTest, RulesThatNameUnknownThingsAreRefused) {
    engine::Json rules = SmallRules();
    rules["newPlayer"]["cards"]["999"] = 1;
    EXPECT_THROW(GameServer((folder / "other.db").string(), SmallTables(), rules), std::runtime_error);
}

}  // namespace
}  // namespace duskvale::server
