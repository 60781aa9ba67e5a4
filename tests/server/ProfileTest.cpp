#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

TEST_F(ServerTest, PlayersWearWhatTheyOwnInItsPlace) {
    engine::Json tables = SmallTables(), rules = SmallRules();
    for (const auto& [id, type] : {std::pair{201, 10}, {202, 10}, {221, 11}, {231, 12}}) {
        tables["goods"].push_back({{"id", id}, {"goodsType", type}});
        if (id != 202) rules["newPlayer"]["goods"][std::to_string(id)] = 1;
    }
    StartServer(tables, rules);
    Login();
    const struct {
        std::vector<int> worn;
        bool isRight;
    } cases[] = {{{201, 221, 231}, true}, {{202, 221, 231}, false}, {{201, 231, 221}, false}, {{2, 221, 231}, false}};
    for (const auto& [worn, isRight] : cases) {
        const auto answer = Send("adornment", worn);
        EXPECT_EQ(answer[0].code == 0, isRight) << engine::Json(worn);
    }
    EXPECT_EQ(Data(Read(Get("sd/syncData")), 200010)["data"]["avatar"], 201);
}

}  // namespace
}  // namespace duskvale::server
