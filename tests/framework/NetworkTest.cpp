#include <gmock/gmock.h>

#include <atomic>
#include <set>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/spare/CometClient.h"
#include "game/framework/time/FM.h"
#include "game/framework/time/NetTime.h"
#include "game/framework/time/TimeUtil.h"
#include "tests/framework/CodeBundle.h"
#include "tests/framework/WebServer.h"

namespace duskvale {
namespace {

using testing::ElementsAre;

constexpr std::int64_t told = 1'700'000'000'000;

// The network, on this machine.
class NetworkTest : public testing::Test {
  protected:
    void SetUp() override {
        Session::EndGame();
        engine::Log::SetReceiver([this](engine::LogKind kind, const std::string& text, const std::string&) {
            if (kind != engine::LogKind::Plain) errors.push_back(text);
        });
        for (const char* page : {"/page/0", "/page/1", "/page/2", "/page/3", "/page/4", "/page/5"}) {
            server.Get(page, [this](WebServer::Visit& visit) {
                {
                    const std::lock_guard guard(lock);
                    asked.insert(visit.path);
                }
                visit.Answer("", "Date: Tue, 14 Nov 2023 22:13:20 GMT\r\n");
            });
        }
        server.Get("/script", [this](WebServer::Visit& visit) {
            EXPECT_NE(visit.query.find("&r="), std::string::npos);
            visit.Answer(script);
        });
        server.Get("/stream", [this](WebServer::Visit& visit) {
            visit.out << "HTTP/1.1 200 \r\n\r\n" << std::flush;
            while (!isStopping && visit.out) {
                std::this_thread::sleep_for(std::chrono::milliseconds(20));
                if (isSilent) continue;
                ++lines;
                visit.out << "alive\n" << std::flush;
            }
        });
        server.Get("/twoPieces", [this](WebServer::Visit& visit) {
            visit.out << "HTTP/1.1 200 \r\nContent-Length: 9\r\n\r\nfirst" << std::flush;
            while (!isStopping && !isSilent) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            visit.out << "last" << std::flush;
            ++lines;
        });
        server.Start();
    }
    void TearDown() override {
        Session::EndGame();
        engine::Clock::Reset();
        engine::Log::SetReceiver(nullptr);
        isStopping = true;
    }

    void Configure() const {
        std::string& text = CodeBundle::Of("configs")->texts["netTime"];
        for (int i = 0; i < 6; ++i) text += "page:" + server.address + "/page/" + std::to_string(i) + "\n";
        for (const char* kind : {"seconds:", "milliseconds:"}) text += kind + server.address + "/script?otype=json\n";
    }
    std::int64_t Ask(std::size_t source, const std::string& answer = "") {
        script = answer;
        std::int64_t time = -1;
        TimeUtil::NetTIme()[source]->GetNowTime([&time](std::int64_t result) { time = result; });
        EXPECT_EQ(time, -1) << "never within the call";
        WaitFor([&time] { return time >= 0; });
        return time;
    }

    std::string script;
    std::mutex lock;
    std::set<std::string> asked;
    std::atomic<bool> isStopping = false, isSilent = false;
    std::atomic<int> lines = 0;  // of the stream
    std::vector<std::string> errors;
    WebServer server;
};

TEST_F(NetworkTest, ARequestLeavesBeforeTheNextFrame) {
    const auto client = engine::MakeHttpClient();
    client->Send({.url = server.address + "/page/0"}, {});
    const auto hasCome = [this] {
        const std::lock_guard guard(lock);
        return asked.contains("/page/0");
    };
    for (int i = 0; i < 10000 && !hasCome(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_TRUE(hasCome());
}

TEST_F(NetworkTest, AStreamGivesItsLastPieceToOneWhoSends) {
    const auto client = engine::MakeHttpClient();
    std::string heard;
    bool isDone = false;
    engine::HttpRequest stream{.url = server.address + "/twoPieces"};
    stream.onPiece = [&](std::string_view piece) {
        heard += piece;
        if (heard != "first") return;
        isSilent = true;
        while (lines == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        client->Send({.url = server.address + "/page/0"}, {});
    };
    client->Send(std::move(stream), [&](const engine::HttpResponse&) { isDone = true; });
    WaitFor([&] {
        client->Poll();
        return isDone;
    });
    EXPECT_EQ(heard, "firstlast");
}

TEST_F(NetworkTest, TellsTheTimeInThreeWays) {
    EXPECT_EQ(Ask(0), 0) << "nobody to ask";
    Configure();
    EXPECT_EQ(Ask(0), told);
    EXPECT_LE(asked.size(), 3u);
    EXPECT_EQ(Ask(1, "now={\"s\":\"o\",\"t\":1700000000};"), told);
    EXPECT_EQ(Ask(2, "{\"ret\":[\"ok\"],\"data\":{\"t\":\"1700000000000\"}}"), told);
    EXPECT_EQ(Ask(2, "{\"data\":{\"t\":\"1700000000000\"}}"), 0);
    EXPECT_EQ(Ask(2, "{\"ret\":[],\"data\":{}}"), 0);
    EXPECT_TRUE(errors.empty());
    EXPECT_EQ(Ask(1, "no time here"), 0);
    EXPECT_EQ(errors.size(), 1u);
}

TEST_F(NetworkTest, TheGameLearnsTheTimeWhenItAsks) {
    Configure();
    int synced = 0;
    EM::Add<TimeSynced>({}, [&synced] { ++synced; });
    TimeUtil::Init();
    TimeUtil::Init();
    WaitFor([&synced] { return synced > 0; });
    EXPECT_EQ(TimeUtil::lastNetTime, told);
    EXPECT_EQ(synced, 1);
}

TEST_F(NetworkTest, AStreamTellsHowItStands) {
    engine::Clock::Hold(told);
    std::vector<std::string> states;
    EM::Add(CometClient::Event, [&states](const std::string&, const std::any& state) {
        states.push_back(std::any_cast<std::string>(state));
    });
    CometClient client;
    client.Connect(server.address + "/stream", 300);
    WaitFor([&states] { return !states.empty(); });
    for (int i = 0; i < 4; ++i) {
        engine::Clock::Advance(200);
        const int before = lines;
        WaitFor([&] { return lines > before + 3; });
    }
    EXPECT_THAT(states, ElementsAre(CometClient::Opened)) << "its lines keep it alive";
    EXPECT_TRUE(client.isRun());
    isSilent = true;
    WaitFor([&states] {
        engine::Clock::Advance(10);
        return states.size() == 2;
    });
    EXPECT_EQ(states.back(), CometClient::Silent);
    EXPECT_FALSE(client.isRun());

    client.Connect(server.address + "/nothing", 10000);
    WaitFor([&states] { return states.size() == 3; });
    EXPECT_EQ(states.back(), CometClient::Failed);
    client.ReConnect();
    client.Stop();
    for (int i = 0; i < 20; ++i) FM::Update();
    EXPECT_EQ(states.size(), 3u);
}

}  // namespace
}  // namespace duskvale
