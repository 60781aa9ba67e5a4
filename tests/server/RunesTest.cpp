#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

using engine::Json;

Json Rune(int id, int kind, int role = 0, int slot = -1, int star = 0, const Json& property = Json::object()) {
    return {{"id", id},     {"roleId", role}, {"index", slot},       {"type", kind},
            {"quality", 0}, {"star", star},   {"property", property}};
}

// A player with four runes, whose role has two slots, and dust for one step.
class RunesTest : public ServerTest {
  protected:
    RunesTest() {
        Json tables = SmallTables(), rules = SmallRules();
        tables["goods"].push_back({{"id", 80}, {"goodsType", 3}, {"subType", 6}});
        tables["fuwen"] = Json::parse(R"([{"id": 1, "attrs": {"0": {"val": 2}}}, {"id": 3, "attrs": {"0": {"val": 1}}},
            {"id": 4, "attrs": {"0": {"val": 10}}}, {"id": 5, "attrs": {"0": {"val": 2}}}])");
        tables["fuWenUpgrade"] = Json::parse(R"({"0": [{"80": 10, "2": 1}, {"80": 20}]})");
        rules["newPlayer"]["goods"]["80"] = 10;
        rules["newPlayer"]["roles"]["1"]["ss"] = 2;
        rules["newPlayer"]["runes"] = {{"1", Rune(1, 4)},
                                       {"2", Rune(2, 5, 0, -1, 0, Json::parse(R"({"4": 5, "5": 300})"))},
                                       {"3", Rune(3, 3)},
                                       {"4", Rune(4, 1, 0, -1, 1)}};
        rules["runes"] = Json::parse(R"({"dustBack": [7], "mostRolls": 1,
            "rolls": [{"property": 1, "weight": 1, "least": [3], "most": [3]},
                      {"property": 4, "weight": 0, "least": [3], "most": [3]}],
            "fullStarReward": [{"type": 4, "id": 3, "num": 1}]})");
        server.reset();
        std::filesystem::remove(folder / "players.db");
        StartServer(tables, rules);
        Login();
    }
    std::vector<Envelope> Equip(int rune, int role, int slot) {
        return Send("equipFuWen", {{"roleId", role}, {"fuWenId", rune}, {"slotIndex", slot}});
    }
};

TEST_F(RunesTest, WornRunesRaiseTheNumbersOfARun) {
    const Json before = StartRun()["roleInfos"][0];
    EXPECT_EQ(before["maxHp"], 37);
    Equip(1, 1, 0);
    Equip(2, 1, 1);
    const Json role = StartRun()["roleInfos"][0];
    EXPECT_EQ(role["maxHp"], 37 + 35 * 15 / 100) << "a share of the role's own HP, not of the account's";
    EXPECT_EQ(role["nowHp"], role["maxHp"]);
    EXPECT_EQ(role["armor"], 1 + 2 + 3);
    EXPECT_EQ(role["runes"].size(), 2u);
    Equip(3, 1, 0);
    EXPECT_EQ(StartRun()["roleInfos"][0]["handCardCount"], before["handCardCount"].get<int>() + 1);
}

TEST_F(RunesTest, ASlotHoldsOneRune) {
    Equip(1, 1, 0);
    const Json changed = Data(Equip(3, 1, 0), 20013)["data"];
    EXPECT_EQ(changed, (Json{Rune(1, 4), Rune(3, 3, 1, 0)}));
    EXPECT_EQ(Data(Equip(3, 0, -1), 20013)["data"][0], Rune(3, 3));
    const struct {
        int rune, role, slot;
        const char* why;
    } refused[] = {{1, 1, 2, "locked"}, {1, 1, -1, "no slot"}, {1, 2, 0, "not his role"}, {9, 1, 0, "not his rune"}};
    for (const auto& wish : refused) EXPECT_NE(Equip(wish.rune, wish.role, wish.slot)[0].code, 0) << wish.why;
}

TEST_F(RunesTest, AStarCostsDustAndAddsAProperty) {
    const auto up = Send("fuWenUpgrade", 1);
    EXPECT_EQ(Data(up, 20013)["data"][0], Rune(1, 4, 0, -1, 1, Json{{"1", 3}}));
    EXPECT_EQ(Data(up, 20040)["data"], (Json{{"2", 9}, {"80", 0}}));
    EXPECT_EQ(Send("fuWenUpgrade", 1)[0].code, 500) << "no dust left";
}

TEST_F(RunesTest, APropertyWithoutWeightIsNeverDrawn) {
    const Json before = Rune(2, 5, 0, -1, 1, Json::parse(R"({"4": 5, "5": 300})"));
    EXPECT_EQ(Data(Send("fuWenUpgrade", 2), 20013)["data"][0], before) << "though it has no place for another one";
}

TEST_F(RunesTest, TakingApartGivesBackDustButNotWhatIsWorn) {
    Equip(1, 1, 0);
    EXPECT_NE(Send("fuWenRetrieve", {3, 1})[0].code, 0) << "worn";
    const auto apart = Send("fuWenRetrieve", {4, 3, 3});
    EXPECT_EQ(Data(apart, 20013)["remove"], (Json{3, 4}));
    EXPECT_EQ(Data(apart, 20040)["data"], (Json{{"80", 10 + 7 + 7 + 10}})) << "with the dust of its star";
    EXPECT_NE(Send("fuWenRetrieve", {4})[0].code, 0) << "gone";

    Send("fuWenUpgrade", 1);
    const auto full = Send("fuWenUpgrade", 1);
    EXPECT_EQ(Data(full, 30000)[0]["id"], 3) << "the last star tells a memory";
    EXPECT_NE(Send("fuWenUpgrade", 1)[0].code, 0) << "there is no third star";
}

}  // namespace
}  // namespace duskvale::server
