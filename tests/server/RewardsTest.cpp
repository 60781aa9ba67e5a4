#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

using engine::Json;

class RewardsTest : public ServerTest {
  protected:
    void Serve(const Json& tables, const Json& rules) {
        server.reset();
        std::filesystem::remove(folder / "players.db");
        StartServer(tables, rules);
        Login();
    }
};

TEST_F(RewardsTest, GroupsAreDrawnFromAndAttributesLast) {
    Json tables = SmallTables(), rules = SmallRules();
    // A group twice, and armour for all roles.
    tables["chapterCfg"][0]["nodes"][0]["fReward"][0] =
        Json::parse(R"([{"type": 10000, "id": 5, "num": 2}, {"type": 10001, "id": 2, "num": 3}])");
    rules["rewardGroups"] = Json::parse(R"({"5": [{"type": 1, "ids": [2], "num": 7}]})");
    Serve(tables, rules);
    Send("gameOver", Report(StartRun(), 1, 1));
    const auto paid = Send("nodeReward", {{"chapter", 1}, {"node", 1}, {"difficult", 0}});
    const Json given = Data(paid, 30000);
    ASSERT_EQ(given.size(), 3u);
    for (int i : {0, 1}) EXPECT_EQ(given[static_cast<std::size_t>(i)]["num"], 7) << "what was drawn, not the group";
    EXPECT_EQ(StartRun()["roleInfos"][0]["armor"], 4);
}

TEST_F(RewardsTest, RunsLetTheDeckAndTheRoleGrow) {
    Json tables = SmallTables(), rules = SmallRules();
    tables["goods"].push_back({{"id", 101}, {"goodsType", 9}, {"subType", 1}});
    tables["goods"].push_back({{"id", 14}, {"goodsType", 3}, {"subType", 4}});
    tables["goods"].push_back({{"id", 21}, {"goodsType", 7}, {"subType", 1}});
    tables["card"][0]["cardType"] = 4;
    // The deck's other card is at its height.
    tables["cardUpgrade"] = Json::parse(R"({"1": [{}, {"101": 5}], "7": [{}]})");
    rules["run"].update(Json{{"fragmentsPer100", 50}, {"dustPerFragment", 4}, {"roleFragments", 1}});
    Serve(tables, rules);
    const auto goods = [](const std::vector<Envelope>& over) {
        std::map<int, int> counts;
        const Json result = Data(over, 30004);
        for (const Json& item : result["reward"]) counts[item["id"]] = item["num"];
        return counts;
    };
    auto won = goods(Send("gameOver", Report(StartRun(), 1, 2)));
    EXPECT_EQ(won[101], 5);
    EXPECT_EQ(won[14], 20);
    EXPECT_EQ(won[21], 1);
    auto lost = goods(Send("gameOver", Report(StartRun(), 2, 2)));
    EXPECT_EQ(lost[101], 2) << "for the level that was passed";
    EXPECT_EQ(lost.count(21), 0u);
}

}  // namespace
}  // namespace duskvale::server
