#include "engine/base/Clock.h"
#include "game/protocol/HttpEventConfig.h"
#include "server/Routes.h"
#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

TEST_F(ServerTest, LoginLeadsThroughTheZonesToTheWholeData) {
    EXPECT_EQ(Data(Send("loginAccount", Credentials()), 30021).size(), 2u);
    const engine::Json login = Login();
    EXPECT_EQ(login["userId"], login["v"]["userId"]);
    EXPECT_EQ(login["hunHuo"]["now"], 20);
    EXPECT_EQ(login["hunHuo"]["lastTime"].size(), 6u);

    const auto first = Read(Get("sd/syncData?userId=0&cardInfoVersion=0"));
    EXPECT_EQ(Codes(first), (std::vector<int>{200010, 20016, 20009, 20001, 20005, 20003, 20014, 20018, 20012, 20007,
                                              20023, 20020, 20011, 29999}));
    EXPECT_EQ(Data(first, 20016)["data"], (engine::Json{{"1", 1}, {"7", 1}}));

    std::string query = "sd/syncData?userId=0";
    for (const auto& [key, version] : login["v"].items()) {
        if (key != "userId") query += "&" + key + "=" + version.dump();
    }
    EXPECT_EQ(Codes(Read(Get(query))), (std::vector<int>{20020, 20011, 29999})) << "nothing was stale";
}

TEST_F(ServerTest, OnlyTheOwnerOfAnAccountGetsIn) {
    Login();
    const auto stranger = Send("loginZone", Credentials("ann", "guess"));
    ASSERT_EQ(Codes(stranger), std::vector<int>{10000});
    EXPECT_NE(stranger[0].code, 0);
    EXPECT_TRUE(stranger[0].data.is_null());
    EXPECT_NE(Send("loginZone", Credentials("", ""))[0].code, 0);

    engine::Json closedZone = Credentials();
    closedZone["zoneId"] = 2;
    EXPECT_NE(Send("loginZone", closedZone)[0].code, 0);

    token = "guess";
    EXPECT_EQ(Get("sd/syncData").status, 401);
}

TEST_F(ServerTest, AnOldGameIsSentForANewOne) {
    engine::Json rules = SmallRules();
    rules["update"] = {{"leastVersion", "2.4.1"}, {"address", "https://example.com/new"}};
    server.reset();
    StartServer(SmallTables(), rules);
    for (const auto& [version, address] : {std::pair{20400, "https://example.com/new"}, {20401, ""}, {30000, ""}}) {
        engine::Json login = Credentials();
        login["versionCode"] = version;
        const engine::Json result = Data(Send("loginZone", login), 10000);
        EXPECT_EQ(result["updateUrl"], address) << version;
        EXPECT_EQ(result.contains("token"), std::string(address).empty()) << version;
    }
}

TEST_F(ServerTest, ASecondLoginPutsTheFirstOut) {
    constexpr std::int64_t dayMs = 86'400'000;
    Login();
    const std::string old = token;
    // It stays open for months, while the other device is started again and again.
    engine::Clock::Hold(engine::Clock::UnixMs() + 90 * dayMs);
    for (int i = 0; i < 50; ++i) Login();
    engine::Clock::Reset();
    EXPECT_EQ(Codes(Read(Get("sd/hunhuo"))), std::vector<int>{20011});
    token = old;
    EXPECT_EQ(Codes(Read(Get("sd/hunhuo"))), std::vector<int>{999997});
}

TEST_F(ServerTest, ThePlayersDataOutlivesTheServer) {
    const int id = Login()["userId"];
    Read(Post("nickname", "3_17"));
    Read(Post("guide", "5"));
    Read(Post("guide", "2"));
    Restart();
    EXPECT_EQ(Data(Read(Get("sd/syncData")), 200010)["data"]["nickName"], "3_17") << "the session lives on too";
    const engine::Json again = Login();
    EXPECT_EQ(again["userId"], id);
    EXPECT_EQ(again["guideState"], 7) << "an older mask must not undo a newer one";
    EXPECT_NE(Login("bob")["userId"], id);
}

TEST_F(ServerTest, SaysWhatItCannotAnswer) {
    Login();
    for (const auto& [path, body] : {std::pair{"lottery", "{}"},
                                     {"merge", ""},
                                     {"nickname", "Robert'); DROP TABLE players"},
                                     {"guide", "99999999999999999999"},
                                     {"gameStart", "["},
                                     {"gameOver", "{\"gameId\": 12345}"}}) {
        const auto answer = Read(Post(path, body));
        ASSERT_EQ(answer.size(), 1u) << path;
        EXPECT_EQ(answer[0].event, 0) << path;
        EXPECT_NE(answer[0].code, 0) << path;
        EXPECT_FALSE(answer[0].msg.empty()) << path;
    }
}

TEST_F(ServerTest, HasAnAnswerForEveryRequest) {
    for (const HttpEventConfig* at : HttpEventConfig::All()) {
        EXPECT_TRUE(FindRoute(at->method == HttpEventConfig::Get ? "GET" : "POST", at->path)) << at->path;
    }
}

TEST_F(ServerTest, TellsZonesAndAchievementsToWhoAsksForThemAlone) {
    Login();
    EXPECT_EQ(Data(Read(Get("getZones")), 30021).size(), 2u);
    const auto achievements = Read(Get("sd/achieveStat"));
    EXPECT_EQ(Codes(achievements), std::vector<int>{20001});
    EXPECT_EQ(achievements[0].code, 0);
}

TEST_F(ServerTest, HandsOutTheConfiguration) {
    const auto bundle = http->Get("/server/configFileInfo/download/");
    ASSERT_EQ(bundle.status, 200);
    const std::string address = server->Address();
    engine::Json tables = SmallTables();
    // Where this server holds its live matches.
    tables["host"] = {
        {{"ip", "127.0.0.1"}, {"port", std::stoi(address.substr(address.rfind(':') + 1)) + 1}, {"serverType", 1}}};
    EXPECT_EQ(Tools::DecodeStringDataJson(bundle.body), tables);

    // Players from elsewhere reach them where the operator says, also when he has left the shipped row above his own.
    tables["host"].push_back({{"ip", "203.0.113.5"}, {"port", 8899}, {"serverType", 1}, {"tlsName", "play.example"}});
    StartServer(tables, SmallRules());
    tables["host"].erase(0);
    EXPECT_EQ(Tools::DecodeStringDataJson(http->Get("/server/configFileInfo/download/").body), tables);
}

}  // namespace
}  // namespace duskvale::server
