#include <fstream>

#include "engine/Engine.h"
#include "game/data/goods/HunHuoManager.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/framework/base/Release.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/FileUtil.h"
#include "game/net/LoginFlow.h"
#include "game/net/NetEvents.h"
#include "game/net/NetTables.h"
#include "game/net/SendEventLogic.h"
#include "game/net/StatisticsData.h"
#include "game/net/platform/LocalAccount.h"
#include "game/net/platform/PlatformCallBack.h"
#include "game/net/platform/TrueNameLogin.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/RunEnd.h"
#include "tests/framework/CodeBundle.h"
#include "tests/net/NetTest.h"

namespace duskvale {
namespace {

using engine::Json;

class LoginTest : public NetTest {
  protected:
    LoginTest() {
        engine::Clock::Hold(1700000000000);
        Release::server = "http://127.0.0.1:1/server/client/";
        NetTables::NetInit(http);
        Platform::Init();
        Pass(0);
        Pass(0);
    }
    static Json Result(int userId, const Json& birthday = {1990, 1, 1}) {
        return {{"userId", userId},     {"account", "ann"},
                {"birthday", birthday}, {"token", "t" + std::to_string(userId)},
                {"v", Json::object()},  {"cfg", Json::object({{"hunHuoInterval", 300}})}};
    }
    std::string LastPath() const { return http.sent.back().url.substr(Release::server.size()); }
    void Login(int userId) {
        http.Reply({{30021, Json::array({Json::object({{"zoneId", 1}})})}});
        SendEventLogic::LoginGameServer(1);
        http.Reply({{10000, Result(userId)}});
    }
};

TEST_F(LoginTest, ThePlatformLeadsToTheZonesAndOnToTheData) {
    EXPECT_EQ(LastPath(), "loginAccount");
    Login(5);
    EXPECT_EQ(GlobalData::Instance->nowUserId, 5);
    EXPECT_EQ(GlobalData::Instance->GetNowAccount()->account, "ann");
    EXPECT_EQ(LastPath().substr(0, 11), "sd/syncData");
    http.Reply({{20009, {{"data", {{"15", 30}}}, {"version", 4}}}, {29999, nullptr}});
    EXPECT_EQ(host->syncs, 1);
    EXPECT_EQ(UserGoodsData::GetGoodsNum(15), 30);
}

TEST_F(LoginTest, ARefusedOrOutdatedGameStaysOnTheTitle) {
    http.Answer(200, R"([{"event":10000,"code":7,"msg":"closed"}])");
    EXPECT_EQ(host->tips, std::vector<std::string>{"closed"});
    EXPECT_EQ(host->logins, 1);
    SendEventLogic::LoginGameServer(1);
    Json result = Result(5);
    result["updateUrl"] = "https://example.com";
    http.Reply({{10000, result}});
    EXPECT_EQ(host->question, "游戏版本存在更新,请前往更新");
    EXPECT_TRUE(NetEventManager::LoginToken.empty());

    engine::Engine::Options options;
    options.output = engine::Engine::Output::None;
    options.sound = false;
    engine::Engine engine(options);
    host->answer(true);
    EXPECT_EQ(host->tips.back(), "请在浏览器中打开 https://example.com");
    std::string opened;
    engine.browser = [&](const std::string& url) { return !(opened = url).empty(); };
    host->answer(true);
    EXPECT_EQ(opened, "https://example.com");
    EXPECT_EQ(host->tips.size(), 2u);
}

TEST_F(LoginTest, AStartWithoutZonesIsToldAndTriedAgain) {
    int failed = 0;
    for (const auto& [status, body] : {std::pair{500, "full"}, {0, ""}, {200, "null"}, {200, "[]"}, {200, "{"}}) {
        http.Answer(status, body);
        Pass(0);
        EXPECT_EQ(host->startsFailed, ++failed) << status << body;
        Pass(1000);
        ASSERT_FALSE(http.IsWaiting()) << "the player decides";
        host->retry();
        Pass(0);
        EXPECT_EQ(LastPath(), "loginAccount");
    }
    Login(5);
    EXPECT_EQ(host->startsFailed, failed);
}

TEST_F(LoginTest, WhatAFullServerCouldNotTakeIsSentLater) {
    Login(5);
    http.Reply({{29999, nullptr}});
    http.Answer(200);
    host->tips.clear();
    SendEventLogic::AchieveComplete(84);
    http.Answer(500);
    EXPECT_EQ(host->tips.size(), 1u);
    Pass(10000);
    EXPECT_EQ(LastPath(), "achieveComplete");
    http.Answer(500);
    EXPECT_EQ(host->tips.size(), 1u) << "he knows";
    http.Answer(200);
    Pass(10000);
    EXPECT_EQ(LastPath(), "achieveComplete");
}

TEST_F(LoginTest, ABlockThatCannotBeReadLeavesTheOldOne) {
    Login(5);
    http.Reply({{20009, {{"data", {{"15", 30}}}, {"version", 4}}}, {29999, nullptr}});
    for (const Json& payload : {Json::object({{"version", 9}}), Json::object({{"data", "x"}, {"version", 9}}),
                                Json::array(), Json(7), Json()}) {
        NetEventManager::ReceiveEvent({20009, 0, "", payload.dump()});
        EXPECT_EQ(UserGoodsData::GetGoodsNum(15), 30) << payload;
        EXPECT_EQ(DataManager::LocalVersions().gameGoodsVersion, 4) << payload;
    }
}

TEST_F(LoginTest, TheAccountSurvivesTheLossOfEitherFile) {
    const std::string user = GlobalData::NowPlatformUserId;
    const auto reload = [] {
        Session::EndPlayer();
        return LocalAccount::Load().userId;
    };
    const auto write = [this](const char* file, const std::string& text) { std::ofstream(folder + file) << text; };
    for (const char* file : {"account.json", "account.bak"}) {
        const std::string whole = *FileUtil::ReadFile(folder + file);
        std::string changed = whole;
        changed[changed.find(user)] ^= 1;
        for (const std::string& damage : {std::string(), whole.substr(0, 40), changed}) {
            write(file, damage);
            EXPECT_EQ(reload(), user) << file << damage;
            EXPECT_EQ(FileUtil::ReadFile(folder + file), whole) << "mended";
        }
        std::filesystem::remove(folder + file);
        EXPECT_EQ(reload(), user);
        std::filesystem::remove(folder + file);
        std::filesystem::create_directory(folder + file);
        EXPECT_EQ(reload(), user);
        std::filesystem::remove(folder + file);
        EXPECT_EQ(reload(), user);
    }
    for (const char* file : {"account.json", "account.bak"}) write(file, "");
    EXPECT_THROW(reload(), LocalAccount::Damaged);
    EXPECT_NE(reload(), user);
}

TEST_F(LoginTest, AStartThatComesToNothingIsToldHoweverItFails) {
    Login(5);
    http.Reply({{29999, nullptr}});
    const std::pair<int, const char*> answers[] = {
        {0, ""}, {500, "no"}, {200, R"([{"event":30002,"code":1,"msg":"closed"}])"}};
    int failed = 0;
    for (const auto& [status, body] : answers) {
        SendEventLogic::Ask(Requests::GameStart{});
        while (http.sent.back().url.find("gameStart") == std::string::npos) http.Reply({{29999, nullptr}});
        http.Answer(status, body);
        EXPECT_EQ(host->failedStarts, ++failed) << status;
        Pass(1000);
    }
    SendEventLogic::Ask(Requests::GameStart{});
    while (http.sent.back().url.find("gameStart") == std::string::npos) http.Reply({{29999, nullptr}});
    http.Reply({{30002, Json::object()}});
    EXPECT_EQ(host->failedStarts, ++failed) << "a run without a hero";
    // Without a login nothing goes out at all.
    while (http.IsWaiting()) http.Reply({{29999, nullptr}});
    NetEventManager::LoginToken.clear();
    SendEventLogic::Ask(Requests::GameStart{});
    EXPECT_EQ(host->failedStarts, ++failed);
}

TEST_F(LoginTest, WhateverIsNotDoneIsToldToItsWindow) {
    Login(5);
    http.Reply({{29999, nullptr}});
    while (http.IsWaiting()) http.Reply({});
    int failed = 0;
    EM::Add<RequestFailed>({},
                           [&](const RequestFailed& request) { failed += request.at == &Requests::CardUpgrade::at; });
    const std::pair<int, const char*> answers[] = {{500, "no"},
                                                   {200, R"([{"event":0,"code":1,"msg":"changed"}])"},
                                                   {200, R"([{"event":10001,"code":0}])"},
                                                   {0, ""}};
    std::vector<int> seen;
    for (const auto& [status, body] : answers) {
        SendEventLogic::Ask(Requests::CardUpgrade{1, 1});
        http.Answer(status, body);
        seen.push_back(failed);
    }
    EXPECT_EQ(seen, (std::vector<int>{1, 2, 2, 3}));
}

TEST_F(LoginTest, ALoginElsewhereEndsThisOneEvenIfThePlatformIsSilent) {
    struct Silent : IPlatform {
        void AutoLogin() override {}
        void Login() override {}
        void Logout() override {}
        void CheckAge() override {}
        int GetAge() override { return 0; }
        void LoginRole(const std::string&, int) override {}
        void ShowUpgrade(const std::string&) override {}
    };
    Login(5);
    Platform::Now = std::make_unique<Silent>();
    http.Reply({{999997, Json::object({{"msg", "elsewhere"}})}});
    EXPECT_EQ(host->tips.size(), 3u);
    EXPECT_EQ(host->returns, 0);
    Pass(5000);
    EXPECT_EQ(host->returns, 1);
    EXPECT_TRUE(NetEventManager::LoginToken.empty());
    EXPECT_FALSE(GlobalData::Instance->nowUserId);
    EXPECT_FALSE(http.IsWaiting()) << "the old account's requests are gone";
    Pass(5000);
    EXPECT_EQ(host->returns, 1);
}

TEST_F(LoginTest, NothingOfOneAccountReachesTheNext) {
    const auto all = [] {
        return engine::ToJson(DataManager::LocalVersions()).dump() + std::to_string(UserGoodsData::GetGoodsNum(15)) +
               " " + std::to_string(StatisticsData::nowData["yjk_soul"]) + " " + std::to_string(HunHuoManager::count);
    };
    const std::string nothing = all();
    const auto play = [&] {
        http.Reply({{20009, {{"data", {{"15", 30}}}, {"version", 4}}}, {20020, {{"yjk_soul", 7}}}, {29999, nullptr}});
        HunHuoManager::count = 80;
        EXPECT_NE(all(), nothing);
    };
    Login(5);
    play();
    // Through the title, and without it.
    PlatformCallBack::Logout();
    EXPECT_EQ(all(), nothing);
    Login(6);
    EXPECT_EQ(all(), nothing);
    play();
    Login(7);
    EXPECT_EQ(all(), nothing);
    // What is his own comes back from the device.
    Login(6);
    EXPECT_EQ(UserGoodsData::GetGoodsNum(15), 30);
}

TEST_F(LoginTest, WhateverEndsALoginLeavesTheRun) {
    const std::function<void()> endings[] = {[this] {
                                                 http.Reply({{999997, Json::object({{"msg", "elsewhere"}})}});
                                             },
                                             [this] {
                                                 GlobalData::Instance->isByPhone = true;
                                                 http.Answer(401, "");
                                             },
                                             [this] {
                                                 http.Answer(401, "");
                                                 http.Reply({{10000, Result(5)}});
                                                 http.Answer(401, "");
                                             }};
    int returns = 0;
    for (const auto& end : endings) {
        Login(5);
        host->isInRun = true;
        end();
        Pass(0);
        EXPECT_EQ(host->returns, returns);
        ASSERT_TRUE(host->afterRun);
        GameOverReq victory;
        victory.gameId = ++returns;
        SendEventLogic::GameOver(victory, {});
        host->isInRun = false;
        std::exchange(host->afterRun, nullptr)();
        Pass(0);
        EXPECT_EQ(host->returns, returns);
        SendEventLogic::LoginGameServer(1);
        http.Reply({{10000, Result(5)}});
        EXPECT_EQ(LastPath(), "gameOver");
        while (http.IsWaiting()) http.Reply({{29999, nullptr}});
        Pass(0);
    }
}

// Such as the revival for an advertisement.
TEST_F(LoginTest, NobodyWaitsForAnAnswerWithoutALogin) {
    Login(5);
    http.Reply({{29999, nullptr}});
    http.Answer(200);
    NetEventManager::LoginToken.clear();
    int refused = 0;
    EM::Add<RequestFailed>({}, [&](const RequestFailed& request) { refused += request.at == &Requests::AdReward::at; });
    SendEventLogic::AdReward("n1", 1, {});
    EXPECT_EQ(refused, 1);
}

TEST_F(LoginTest, ALoginElsewhereNeedsNoReason) {
    Login(5);
    for (const char* reason : {"", "null", "{"}) {
        NetEventManager::ReceiveEvent({1, 0, "", reason});
        Pass(0);
    }
    EXPECT_EQ(host->returns, 3) << log;
}

TEST_F(LoginTest, AnExpiredLoginIsRenewedOnce) {
    Login(5);
    http.Reply({{20009, {{"data", {{"15", 30}}}, {"version", 4}}}, {29999, nullptr}});
    http.Answer(401, "");
    EXPECT_EQ(LastPath(), "loginZone");
    http.Reply({{10000, Result(5)}});
    EXPECT_EQ(LastPath().substr(0, 11), "sd/syncData");
    EXPECT_EQ(UserGoodsData::GetGoodsNum(15), 30) << "a run may be going on";
    http.Answer(401, "");
    EXPECT_EQ(host->returns, 1);
}

TEST_F(LoginTest, WhoComesBackAsSomebodyElseBeginsAtTheTitle) {
    Login(5);
    http.Reply({{29999, nullptr}});
    http.Answer(401, "");
    http.Reply({{10000, Result(6)}});
    EXPECT_EQ(host->returns, 1);
    // Nothing shows yet of one whose login ends before his data come: at the title he may take another account.
    Login(5);
    http.Answer(401, "");
    EXPECT_EQ(LastPath(), "loginZone");
    http.Fail();
    Pass(1000);
    SendEventLogic::LoginGameServer(1);
    http.Reply({{10000, Result(6)}});
    EXPECT_EQ(host->returns, 1);
    EXPECT_EQ(GlobalData::Instance->nowUserId, 6);
}

TEST_F(LoginTest, WhoMustUpdateIsLeftInHisRunUntilHeHasReadIt) {
    Login(5);
    http.Reply({{29999, nullptr}});
    http.Answer(401, "");
    http.Reply({{10000, Json::object({{"updateUrl", "https://example.com"}})}});
    EXPECT_EQ(host->returns, 0);
    EXPECT_EQ(host->question, "游戏版本存在更新,请前往更新");
}

TEST_F(LoginTest, ADateThatNoCalendarHasIsNone) {
    http.Answer(200);
    SendEventLogic::LoginGameServer(1);
    http.Reply({{10000, Result(5, {0, 0, 0})}});
    EXPECT_EQ(GlobalData::Instance->GetNowAccount()->birthday, DateTime()) << "else the saves could not be read again";
}

TEST_F(LoginTest, WhatARunFoundArrivesAfterTheServerAndTheGameWereGone) {
    Login(5);
    http.Reply({{29999, nullptr}});
    http.Answer(200);
    SendEventLogic::AchieveComplete(84);
    SendEventLogic::AchieveComplete(7);
    SendEventLogic::Ask(Requests::SoulCollect{5});
    SendEventLogic::Ask(Requests::JiYiPartCollect{3});
    SendEventLogic::AdReward("n1", 1, {});
    http.Fail();
    EXPECT_EQ(host->tips.size(), 1u);
    for (const auto& [path, found] : {std::pair{"achieveComplete", "84"},
                                      {"achieveComplete", "7"},
                                      {"soul", "5"},
                                      {"jyPart", "3"},
                                      {"ad/reward?busNo=n1&type=1", ""}}) {
        // The game ends and starts again, and hears one answer.
        Pass(1000);
        PlatformCallBack::Logout();
        SendEventLogic::LoginGameServer(1);
        http.Reply({{10000, Result(5)}});
        EXPECT_EQ(LastPath(), path);
        EXPECT_EQ(http.sent.back().body, found);
        http.Answer(200);
    }
    EXPECT_EQ(LastPath().substr(0, 11), "sd/syncData");
    http.Reply({{29999, nullptr}});
    http.Answer(200);
    // Once is enough, and another player has nothing to do with it.
    const std::size_t sent = http.sent.size();
    LoginFlow::InitPlayerData();
    EXPECT_EQ(http.sent.size(), sent + 1);
    EXPECT_NE(LastPath(), "achieveComplete");
}

TEST_F(LoginTest, WhatARunFindsAfterItsLoginArrivesWithTheNext) {
    Login(5);
    http.Reply({{29999, nullptr}});
    http.Answer(200);
    NetEventManager::LoginToken.clear();
    log.clear();
    int revived = 0;
    EM::Add<RequestFailed>({}, [&](const RequestFailed& request) { revived += request.at == &Requests::AdReward::at; });
    SendEventLogic::AchieveComplete(84);
    SendEventLogic::AdReward("n1", 4, {});
    EXPECT_EQ(revived, 1) << "he has watched for it, and must not wait until then";
    EXPECT_EQ(log.find("用户没有登录"), std::string::npos) << "it is no mistake";
    EXPECT_FALSE(http.IsWaiting());
    SendEventLogic::LoginGameServer(1);
    http.Reply({{10000, Result(5)}});
    EXPECT_EQ(LastPath(), "achieveComplete");
}

TEST_F(LoginTest, AReportWaitsForTheNextLoginOfItsOwnAccount) {
    const auto enter = [this](int userId) {
        SendEventLogic::LoginGameServer(1);
        http.Reply({{10000, Result(userId)}});
    };
    const auto reports = [this] {
        while (http.IsWaiting()) http.Reply({{29999, nullptr}});
        return std::count_if(http.sent.begin(), http.sent.end(),
                             [](const auto& request) { return request.url.ends_with("gameOver"); });
    };
    http.Answer(200);
    for (const int elsewhere : {1, 999997}) {
        enter(5);
        const auto before = reports();
        GameOverReq victory;
        victory.gameId = elsewhere;
        SendEventLogic::GameOver(victory, {});
        http.Reply({{elsewhere, {{"msg", "elsewhere"}}}});
        Pass(0);
        Pass(0);
        EXPECT_TRUE(NetEventManager::LoginToken.empty());
        enter(6);
        EXPECT_EQ(reports(), before + 1);
        enter(5);
        EXPECT_EQ(LastPath(), "gameOver");
        EXPECT_EQ(reports(), before + 2);
        enter(5);
        EXPECT_EQ(reports(), before + 2) << "it counts once";
    }
    // One that stands behind another account's login.
    const auto before = reports();
    SendEventLogic::LoginGameServer(1);
    SendEventLogic::GameOver({}, {});
    http.Reply({{10000, Result(6)}});
    EXPECT_EQ(reports(), before);
    enter(5);
    EXPECT_EQ(reports(), before + 1);
}

TEST_F(LoginTest, LostChangesComeWithAWholeSync) {
    Login(5);
    http.Reply({{20009, {{"data", {{"15", 30}}}, {"version", 4}}}, {29999, nullptr}});
    http.Answer(200);
    NetEventManager::SendEvent("buyGoods", "7");
    http.Fail();
    Pass(3000);
    Pass(0);
    EXPECT_EQ(LastPath(), "sd/answer");
    http.Answer(200);
    EXPECT_NE(LastPath().find("gameGoodsVersion=0"), std::string::npos) << LastPath() << log;
}

TEST_F(LoginTest, ALostAnswerIsAskedForSoonEachTime) {
    Login(5);
    const auto answerAll = [this] {
        while (http.IsWaiting()) http.Reply({{29999, nullptr}});
    };
    const auto secondsUntilAsked = [this] {
        int seconds = 0;
        for (; !http.IsWaiting() && seconds < 60; ++seconds) Pass(1000);
        EXPECT_EQ(LastPath(), "sd/answer");
        return seconds;
    };
    answerAll();
    for (int purchases = 0; purchases < 4; ++purchases) {
        NetEventManager::SendEvent("buyGoods", "7");
        http.Fail();
        EXPECT_LE(secondsUntilAsked(), 3) << "after " << purchases;
        http.Fail();
        Pass(1000);
        answerAll();
        secondsUntilAsked();
        answerAll();
    }
}

TEST_F(LoginTest, WithoutANetworkAPlayerGoesOnUndisturbed) {
    Login(5);
    EXPECT_TRUE(host->isWaitOpen) << "he waits for his data";
    http.Fail();
    EXPECT_FALSE(host->isWaitOpen);
    while (host->syncs == 0) {
        Pass(500);
        if (http.IsWaiting()) http.Reply({{29999, nullptr}});
    }
    while (http.IsWaiting()) http.Reply({});
    EXPECT_FALSE(host->isWaitOpen);

    SendEventLogic::AdReward("n1", 1, {});
    http.Fail();
    SendEventLogic::AchieveComplete(1);
    SendEventLogic::Ask(Requests::SoulCollect{5});
    SendEventLogic::Ask(Requests::JiYiPartCollect{3});
    for (int second = 0; second < 600; ++second) {
        while (http.IsWaiting()) {
            EXPECT_FALSE(host->isWaitOpen) << second;
            http.Fail();
        }
        Pass(1000);
    }
    const auto tries = std::count_if(http.sent.begin(), http.sent.end(),
                                     [](const auto& request) { return request.url.ends_with("achieveComplete"); });
    EXPECT_GT(tries, 10);
    EXPECT_LT(tries, 40);
}

TEST_F(LoginTest, WhatIsNeverAnsweredIsAskedForMoreAndMoreRarely) {
    Login(5);
    // Like a window that still lacks it.
    EM::Add<PlayerSynced>({}, [] { SendEventLogic::Ask(Requests::GetMailList{}); });
    const auto triesIn = [this](int seconds, bool isLost) {
        int tries = 0;
        for (int second = 0; second < seconds; ++second) {
            if (!http.IsWaiting()) {
                // Nobody asks.
            } else if (LastPath() != Requests::GetMailList::at.path) {
                http.Reply({{29999, nullptr}});
            } else {
                ++tries;
                http.Answer(isLost ? 0 : 200);
            }
            Pass(1000);
        }
        return tries;
    };
    const int tries = triesIn(600, true);
    EXPECT_GT(tries, 10);
    EXPECT_LT(tries, 40);
    EXPECT_EQ(triesIn(60, false), 1);
    SendEventLogic::Ask(Requests::GetMailList{});
    EXPECT_EQ(triesIn(1, true), 1);
    EXPECT_EQ(triesIn(5, false), 1) << "a single loss is soon made good";
}

TEST_F(LoginTest, PlatformAnswersThatMakeNoSenseAreFailures) {
    http.Answer(200);
    const std::size_t before = http.sent.size();
    for (const char* ids : {"", "user", "@-@session"}) PlatformCallBack::LoginSuc(ids);
    EXPECT_EQ(host->startsFailed, 3);
    EXPECT_EQ(http.sent.size(), before);
    PlatformCallBack::LoginSuc("u1@-@s@-@2");
    EXPECT_EQ(GlobalData::NowPlatformUserId, "u1");
    EXPECT_EQ(GlobalData::NowSessionId, "s@-@2");
}

TEST_F(LoginTest, ADeniedAgeCheckAsksOrLogsOut) {
    PlatformCallBack::AgeCheckResult("userCancel");
    ASSERT_TRUE(host->answer);
    PlatformCallBack::AgeCheckResult("ageLimit");
    Pass(0);
    Pass(0);
    EXPECT_EQ(host->returns, 0) << "he still reads why";
    host->answer(true);
    Pass(0);
    Pass(0);
    EXPECT_EQ(host->returns, 1);
}

TEST_F(LoginTest, ARealNameLoginNeedsTheAgreementAndTellsNoName) {
    http.Answer(200);
    const std::size_t before = http.sent.size();
    EXPECT_FALSE(TrueNameLogin::Login(false, "Ann", "123"));
    EXPECT_EQ(host->tips.size(), 1u);
    EXPECT_FALSE(TrueNameLogin::Login(true, "", "123"));
    EXPECT_EQ(http.sent.size(), before);
    // Too long to stand in the request's random parts by chance.
    const std::string name = "Annabella Morgenthal", identity = "471147114711471147";
    EXPECT_TRUE(TrueNameLogin::Login(true, name, identity));
    EXPECT_EQ(LastPath(), "loginZone");
    EXPECT_EQ(http.sent.back().body.find(name), std::string::npos);
    EXPECT_EQ(http.sent.back().body.find(identity), std::string::npos);
}

TEST_F(LoginTest, AClosedZoneIsAskedForAgainOnceItShouldBeOpen) {
    http.Reply({{30021, Json::parse(R"([{"zoneId":1,"status":2,"isCurrent":"1"},{"zoneId":2,"status":3,"openTime":10},
                                        {"zoneId":3,"status":3,"openTime":20}])")}});
    const std::size_t before = http.sent.size();
    EXPECT_EQ(GameServerManagement::GetCurrentServerInfo()->zoneId, 1);
    Pass(14000);
    EXPECT_EQ(http.sent.size(), before);
    GameServerManagement::ChangeServer(2);
    EXPECT_EQ(GameServerManagement::GetCurrentServerInfo()->zoneId, 2);
    Pass(14000);
    EXPECT_EQ(http.sent.size(), before) << "the change restarts the countdowns";
    Pass(1000);
    EXPECT_EQ(http.sent.size(), before + 1);
    Pass(60000);
    EXPECT_EQ(http.sent.size(), before + 1);
}

TEST_F(LoginTest, AClosedZoneLeavesWhoPlaysInAnotherAlone) {
    http.Reply({{30021, Json::parse(R"([{"zoneId":1},{"zoneId":2,"status":3,"openTime":0}])")}});
    SendEventLogic::LoginGameServer(1);
    http.Reply({{10000, Result(5)}});
    const std::size_t before = http.sent.size();
    Pass(60000);
    for (std::size_t i = before; i < http.sent.size(); ++i)
        EXPECT_EQ(http.sent[i].url.find("loginAccount"), std::string::npos);
}

TEST_F(LoginTest, ChannelSettingsComeFromTheirResource) {
    const std::string stored = *PlatformConfig::Encrypt(R"(4|1|true|{"a":"x|y"})");
    EXPECT_EQ(PlatformConfig::Decrypt(stored), R"(4|1|true|{"a":"x|y"})");
    Session::EndGame();
    CodeBundle::Of("boot")->texts["Platform"] = stored;
    const PlatformConfig& config = PlatformConfig::Load();
    EXPECT_EQ(config.ChannelId(), PlatformConfig::WeChat);
    EXPECT_TRUE(config.CanAccount());
    EXPECT_FALSE(config.ShowContractUs());
    EXPECT_EQ(config.GetString("a"), "x|y");
    EXPECT_FALSE(config.GetString("b"));
    Session::EndGame();
    CodeBundle::Of("boot")->texts["Platform"] = "damaged";
    EXPECT_EQ(PlatformConfig::Load().ChannelId(), PlatformConfig::Tavik);
}

}  // namespace
}  // namespace duskvale
