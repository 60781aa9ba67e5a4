#include <algorithm>

#include "game/framework/time/TimeUtil.h"
#include "game/net/HttpEventSender.h"
#include "game/net/RequestNumbers.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/HttpEventConfig.h"
#include "game/protocol/Requests.h"
#include "tests/net/NetTest.h"

namespace duskvale {
namespace {

class SenderTest : public NetTest {
  protected:
    SenderTest() {
        engine::Clock::Hold(1700000000000);
        Connect("http://127.0.0.1:1/server/client/");
        NetEventManager::LoginToken = "token-1234";
    }
    void Connect(const std::string& address) {
        HttpEventSender::Init(address, http, [this](const HttpEventConfig& at, const std::string&, RequestEnd end) {
            if (end == RequestEnd::Lost) lost.push_back(at.name);
        });
    }
    std::vector<std::string> Paths() const {
        std::vector<std::string> paths;
        for (const auto& request : http.sent) paths.push_back(request.url.substr(HttpEventSender::Host.size()));
        return paths;
    }

    std::vector<std::string> lost;
};

TEST_F(SenderTest, SendsOneAfterAnotherAndDropsWaitingTwins) {
    NetEventManager::SendEvent("hunHuo");
    NetEventManager::SendEvent("hunHuo");
    NetEventManager::SendEvent("hunHuo");
    NetEventManager::SendEvent("mailList");
    EXPECT_FALSE(host->isWaitOpen) << "the lobby asks for it, and not the player";
    NetEventManager::SendEvent("gameStart", "{}");
    EXPECT_EQ(http.sent.size(), 1u);
    // A handler's own request joins the queue.
    NetEventManager::RegisterEvent(5, [](const NetEventData&) { NetEventManager::SendEvent("lotteryData"); });
    EXPECT_TRUE(host->isWaitOpen) << "he waits for his run, although it is not asked for yet";
    http.Reply({{5, nullptr}});
    http.Answer(200);
    EXPECT_TRUE(host->isWaitOpen);
    for (int i = 0; i < 3; ++i) http.Answer(200);
    EXPECT_EQ(Paths(), (std::vector<std::string>{"sd/hunhuo", "sd/hunhuo", "mail/list", "gameStart", "sd/lottery"}));
    EXPECT_EQ(http.sent[3].method, "POST");
    EXPECT_FALSE(host->isWaitOpen);
}

TEST_F(SenderTest, OneBadEnvelopeCostsNoOther) {
    std::vector<int> handled;
    for (const int code : {1, 2, 4}) {
        NetEventManager::RegisterEvent(code, [&handled, code](const NetEventData& event) {
            handled.push_back(code);
            if (code == 2) throw std::runtime_error("a handler's own fault");
            EXPECT_EQ(event.data, code == 1 ? "{\"a\":1}" : "");
        });
    }
    const std::string packed = Tools::EncodeStringData(engine::Json::object({{"a", 1}}), true);
    NetEventManager::SendEvent("hunHuo");
    NetEventManager::SendEvent("lotteryData");
    http.Answer(200, R"([{"event":1,"data":")" + packed + R"("}, {"event":2}, {"event":3,"data":"!!"}, 7,
                         {"event":9,"code":0,"msg":"ignored"}, {"event":9,"code":1,"msg":"shown"}, {"event":4}])");
    EXPECT_EQ(handled, (std::vector<int>{1, 2, 4}));
    EXPECT_EQ(host->tips, std::vector<std::string>{"shown"});
    EXPECT_EQ(http.sent.size(), 2u) << "the queue goes on";
}

TEST_F(SenderTest, ABrokenGatewayIsTriedFourTimesUnderOneId) {
    NetEventManager::SendEvent("buyGoods", "7");
    NetEventManager::SendEvent("hunHuo");
    http.Answer(502);
    http.Answer(200);
    for (int i = 0; i < 3; ++i) http.Answer(502);
    EXPECT_FALSE(http.IsWaiting());
    EXPECT_EQ(Paths(), (std::vector<std::string>{"buyGoods", "sd/hunhuo", "buyGoods", "buyGoods", "buyGoods"}));
    EXPECT_EQ(http.sent[0].headers, http.sent[4].headers);
    EXPECT_EQ(lost, std::vector<std::string>{"buyGoods"});
    EXPECT_EQ(host->tips.size(), 1u);
    NetEventManager::SendEvent("hunHuo");
    for (int i = 0; i < 4; ++i) http.Answer(502);
    EXPECT_EQ(host->tips.size(), 1u) << "nobody waits for it";
}

TEST_F(SenderTest, AnOldStateDoesNotOvertakeANewerOne) {
    NetEventManager::SendEvent("guideComplete", "1");
    NetEventManager::SendEvent("guideComplete", "3");
    http.Answer(502);
    http.Answer(200);
    EXPECT_FALSE(http.IsWaiting());
    EXPECT_EQ(http.sent.back().body, "3");
    // Sets are states of their own.
    NetEventManager::SendEvent("editCardSet", R"({"id":1,"setName":"a"})");
    NetEventManager::SendEvent("editCardSet", R"({"id":2,"setName":"b"})");
    http.Answer(502);
    http.Answer(200);
    EXPECT_TRUE(http.IsWaiting());
}

TEST_F(SenderTest, AFailedCallIsToldOnceAndTheQueueGoesOnByItself) {
    NetEventManager::SendEvent("gameStart", "{}");
    NetEventManager::SendEvent("hunHuo");
    NetEventManager::SendEvent("lotteryData");
    http.Fail();
    EXPECT_FALSE(host->isWaitOpen);
    EXPECT_FALSE(http.IsWaiting());
    Pass(1000);
    http.Fail();
    Pass(1000);
    http.Answer(200);
    EXPECT_EQ(host->tips.size(), 1u);
    EXPECT_EQ(Paths(), (std::vector<std::string>{"gameStart", "sd/hunhuo", "sd/lottery"}));
    EXPECT_EQ(lost, (std::vector<std::string>{"gameStart", "hunHuo"}));
}

TEST_F(SenderTest, AnExpiredLoginKeepsOnlyTheWayBackOpen) {
    NetEventManager::SendEvent("hunHuo");
    NetEventManager::SendEvent("buyGoods", "7");
    http.Answer(401, "");
    EXPECT_EQ(host->tips, std::vector<std::string>{"未登录"});
    EXPECT_FALSE(host->isWaitOpen) << "for what is not even asked";
    NetEventManager::SendEvent("syncData", "{}");
    EXPECT_FALSE(http.IsWaiting());
    NetEventManager::SendEvent("loginAccount", "{}");
    EXPECT_TRUE(http.IsWaiting());
}

TEST_F(SenderTest, NothingOfALoginOutlivesIt) {
    bool late = false;
    NetEventManager::RegisterEvent(1, [](const NetEventData&) { NetEventManager::sender->Clear(); });
    NetEventManager::RegisterEvent(2, [&late](const NetEventData&) { late = true; });
    NetEventManager::SendEvent("hunHuo");
    NetEventManager::SendEvent("lotteryData");
    http.Reply({{1, nullptr}, {2, nullptr}});
    EXPECT_FALSE(late);
    EXPECT_FALSE(http.IsWaiting());
    NetEventManager::SendEvent("hunHuo");
    EXPECT_TRUE(http.IsWaiting());
}

TEST_F(SenderTest, WhoAsksAgainAfterALostAnswerPaysOnce) {
    const auto startGame = [] {
        Session::EndPlayer();
        PlayerPrefsTools::ResetNowUser(5);
        PlayerPrefsTools::InitSaveNode<RequestNumbers>("requestNumbers");
    };
    const auto answerAll = [this] {
        while (http.IsWaiting()) http.Answer(200);
    };
    const auto idOf = [&](const auto& request, int status = 200) {
        SendEventLogic::Ask(request);
        const auto headers = http.sent.back().headers;
        http.Answer(status);
        Pass(1000);
        answerAll();
        return std::find_if(headers.begin(), headers.end(), [](const auto& each) { return each.first == "requestId"; })
            ->second;
    };
    startGame();
    // What comes in between does not show the player what he has paid for.
    const auto paysOnce = [&](const auto& request) {
        const std::string first = idOf(request, 0);
        SendEventLogic::SyncPlayerData(true);
        answerAll();
        EXPECT_EQ(idOf(request, 500), first);
        startGame();
        EXPECT_EQ(idOf(request), first);
        EXPECT_TRUE(Paths().back().starts_with("sd/syncData")) << "the first answer's goods are those of then";
        EXPECT_NE(idOf(request), first) << "the next one";
    };
    const auto paysAsOften = [&](const auto& request) {
        const std::string first = idOf(request, 0);
        EXPECT_NE(idOf(request), first);
    };
    paysOnce(Requests::BuyGoods{26});
    paysOnce(Requests::ChouKa{1, 5, 0});
    paysOnce(Requests::FuWenUpgrade{3});
    paysOnce(Requests::EditCardSet{{-1, "new", {}, 0, 0}});
    // An answer from before would hide that it was changed back, or what is new.
    paysAsOften(Requests::EditCardSet{{1, "old", {}, 0, 0}});
    paysAsOften(Requests::FuWenEquip{1, 2, 0});
    paysAsOften(Requests::RefreshTaskData{});

    const Requests::BuyGoods gift{27};
    const std::string todays = idOf(gift, 0);
    EXPECT_NE(idOf(Requests::BuyGoods{28}), todays);
    constexpr int night = 8 * 3600 * 1000;
    engine::Clock::Hold(engine::Clock::UnixMs() + night);  // the device has slept
    EXPECT_NE(idOf(gift), todays) << "tomorrow's is another";
}

TEST_F(SenderTest, ALateAnswerIsAlsoForWhoHasAskedAgain) {
    for (const bool isRefused : {false, true}) {
        for (int taps = 0; taps < 3; ++taps) SendEventLogic::Ask(Requests::ChouKa{1, 5, 0});
        http.Answer(200, isRefused ? R"([{"event":0,"code":1,"msg":"no"}])" : "[]");
        EXPECT_FALSE(http.IsWaiting());
    }
    EXPECT_EQ(http.sent.size(), 2u);
}

TEST_F(SenderTest, ALostAnswerIsAskedForBeforeTheNextData) {
    std::vector<std::string> seen;
    NetEventManager::RegisterEvent(10009, [&seen](const NetEventData& event) { seen.push_back(event.request); });
    const auto asksForData = [this] {
        SendEventLogic::SyncPlayerData(true);
        return Paths().back().starts_with("sd/syncData");
    };
    const auto lose = [&](int goods) {
        SendEventLogic::Ask(Requests::BuyGoods{goods});
        const auto number = http.sent.back().headers.at(1);
        http.Fail();
        Pass(1000);
        EXPECT_FALSE(asksForData());
        EXPECT_EQ(Paths().back(), "sd/answer");
        EXPECT_EQ(http.sent.back().headers.at(1), number);
        EXPECT_FALSE(host->isWaitOpen);
        host->tips.clear();
    };
    lose(7);
    http.Fail();
    Pass(1000);
    http.Answer(200);
    EXPECT_FALSE(asksForData()) << "nor was this answered";
    SendEventLogic::Ask(Requests::BuyGoods{7});
    EXPECT_TRUE(host->isWaitOpen);
    http.Reply({{10009, 7}});
    EXPECT_EQ(seen, std::vector<std::string>{"7"});
    EXPECT_FALSE(host->isWaitOpen);
    http.Answer(200);
    EXPECT_FALSE(http.IsWaiting()) << "who asked again has got his answer";
    EXPECT_TRUE(asksForData());
    http.Answer(200);

    // Nothing was done, or the server is older.
    for (const auto& [status, body] :
         {std::pair{200, "[]"}, {200, R"([{"event":0,"code":1,"msg":"what?"}])"}, {404, ""}}) {
        lose(8);
        http.Answer(status, body);
        http.Answer(200);
        EXPECT_TRUE(asksForData()) << status << body;
        EXPECT_TRUE(host->tips.empty());
        http.Answer(200);
    }

    lose(9);
    http.Fail();
    Pass(1000);
    http.Answer(200);
    Session::EndPlayer();
    EXPECT_TRUE(asksForData()) << "another player's";
    EXPECT_EQ(seen.size(), 1u);
}

TEST_F(SenderTest, WhoWantsSomethingNowWaitsForNoLostAnswers) {
    const auto lose = [this] {
        http.Fail();
        Pass(1000);
    };
    for (const int goods : {7, 8, 9}) {
        SendEventLogic::Ask(Requests::BuyGoods{goods});
        lose();
    }
    SendEventLogic::SyncPlayerData(true);
    EXPECT_EQ(Paths().back(), "sd/answer");
    SendEventLogic::Ask(Requests::BuyGoods{10});
    lose();
    EXPECT_TRUE(Paths().back().starts_with("sd/syncData")) << Paths().back();
    lose();
    EXPECT_EQ(http.sent.back().body, "10");
}

TEST_F(SenderTest, WhoHasWatchedAnAdvertisementSeesThatItsRewardComes) {
    NetEventManager::SendEvent("hunHuo");
    EXPECT_FALSE(host->isWaitOpen);
    SendEventLogic::AdReward("1", 4, {});
    EXPECT_TRUE(host->isWaitOpen) << "behind a late one";
    host->isWaitOpen = false;  // its time is over
    http.Fail();
    EXPECT_TRUE(host->isWaitOpen);
    Pass(1000);
    http.Answer(200);
    EXPECT_FALSE(host->isWaitOpen);
}

// This device's clock may be wrong, or the device sleep before it reads the answer.
TEST_F(SenderTest, TheServerTellsTheTime) {
    constexpr std::int64_t second = 1000, hour = 3600 * second;
    const struct {
        std::int64_t ahead, tookMs, mostWrong;
    } answers[] = {
        {0, 50, 0},     {0, 8 * hour, 0}, {2 * second, 50, second}, {3 * hour, 50, second}, {-30 * hour, 50, second},
        {0, 50, second}};
    for (const auto& answer : answers) {
        SCOPED_TRACE(&answer - answers);
        http.date = (engine::Clock::UnixMs() - answer.ahead) / second;
        NetEventManager::SendEvent("hunHuo");
        engine::Clock::Advance(answer.tookMs);
        http.Answer(200);
        EXPECT_LE(std::abs(TimeUtil::GetNowTime() - engine::Clock::UnixMs() + answer.ahead), answer.mostWrong);
    }
}

TEST_F(SenderTest, SecretsStayOutOfTheLogAndOffOpenNetworks) {
    SendEventLogic::LoginCode("13800001111");
    EXPECT_EQ(Paths().back(), "loginCode?phoneNo=13800001111");
    http.Reply({{10000, {{"token", "new-token-5678"}}}, {200010, {{"phoneNo", "13800001111"}}}});
    NetEventManager::SendEvent("loginAccount", R"({"sId":"session-9999"})");
    http.Answer(200);
    NetEventManager::SendEvent("hunHuo");
    http.Answer(200);
    for (const char* secret : {"13800001111", "new-token-5678", "session-9999", "token-1234"}) {
        EXPECT_EQ(log.find(secret), std::string::npos) << secret;
    }
    const std::size_t before = http.sent.size();
    Connect("http://example.com/server/client/");
    NetEventManager::SendEvent("hunHuo");
    EXPECT_EQ(http.sent.size(), before);
    Connect("https://example.com/server/client/");
    NetEventManager::SendEvent("hunHuo");
    EXPECT_EQ(http.sent.size(), before + 1);
}

TEST_F(SenderTest, QueriesAreEncodedInTheirOrder) {
    SendEventLogic::AdReward("a b&c", 4, {{"gameId", "12"}});
    EXPECT_EQ(Paths().back(), "ad/reward?gameId=12&busNo=a%20b%26c&type=4");
}

TEST_F(SenderTest, BadInputIsNotSent) {
    for (const char* phone : {"17112345678", "12345678901", "1380000111", "138000011112", ""}) {
        SendEventLogic::LoginCode(phone);
        SendEventLogic::BindPhoneNo(phone, "1234");
    }
    SendEventLogic::BindPhoneNo("17212345678", "12345");
    SendEventLogic::CollectReward({});
    host->isTutorial = true;
    SendEventLogic::AchieveComplete(1);
    EXPECT_TRUE(http.sent.empty());
    EXPECT_EQ(host->tips.size(), 11u);
    SendEventLogic::BindPhoneNo("17212345678", "123456");
    EXPECT_EQ(http.sent.size(), 1u);
}

}  // namespace
}  // namespace duskvale
