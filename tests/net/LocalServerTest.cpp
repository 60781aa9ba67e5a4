#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <functional>
#include <regex>
#include <thread>

#include "engine/net/Http.h"
#include "game/data/config/GameConfig.h"
#include "game/data/stores/UserCardsData.h"
#include "game/data/stores/UserInfoData.h"
#include "game/framework/base/Release.h"
#include "game/framework/time/NetTime.h"
#include "game/framework/time/TimeUtil.h"
#include "game/net/HttpEventSender.h"
#include "game/net/LocalServer.h"
#include "game/net/NetTables.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "tests/framework/CodeBundle.h"
#include "tests/net/NetTest.h"

namespace duskvale {
namespace {

// The whole link against the server program itself.
class LocalServerTest : public NetTest {
  protected:
    LocalServerTest() : client(engine::MakeHttpClient()) {
        std::ofstream(folder + "config.json") << R"({"card": [{"id": 7}]})";
        std::ofstream(folder + "server.json")
            << R"({"settings": {"hunHuoInterval": 300}, "zones": [{"zoneId": 1, "status": 2, "isCurrent": "1"}],
                   "newPlayer": {"user": {"nickName": "", "guideState": "0"}, "cards": {"7": 2}}})";
        server = std::make_unique<LocalServer>(Files("duskvale-server"));
        Release::server = server->Address();
    }
    ~LocalServerTest() override { NetEventManager::sender.reset(); }

    LocalServer::Files Files(const std::string& program) const {
        return {program, folder + "players.db", folder + "config.json", folder + "server.json", folder + "server.log"};
    }
    // Lets frames pass until something holds; false when it takes too long.
    bool Until(const std::function<bool()>& holds) {
        for (int i = 0; i < 10000; ++i) {
            if (holds()) return true;
            client->Poll();
            FM::Update();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }
    // From the platform to the zones, and on into the first one.
    bool Login() {
        const int before = host->syncs;
        NetTables::NetInit(*client);
        Platform::Init();
        if (!Until([] { return GameServerManagement::GetCurrentServerInfo() != nullptr; })) return false;
        SendEventLogic::LoginGameServer(GameServerManagement::GetCurrentServerInfo()->zoneId);
        return Until([&] { return host->syncs > before; });
    }

    std::unique_ptr<engine::HttpClient> client;
    std::unique_ptr<LocalServer> server;
};

TEST_F(LocalServerTest, LogsInSyncsAndKeepsWhatIsChanged) {
    GameConfig::FetchWith(*client);
    GameConfig::SyncConfig();
    ASSERT_TRUE(Until(GameConfig::IsReady));
    ASSERT_TRUE(Login()) << log;
    EXPECT_EQ(UserCardsData::GetUserCardLv(7), 2);
    SendEventLogic::Ask(Requests::UpdateNickname{"3_17"});
    EXPECT_TRUE(Until([] { return UserInfoData::Instance->nickName == "3_17"; })) << log;

    std::ifstream file(folder + "server.log");
    const std::string told((std::istreambuf_iterator<char>(file)), {});
    EXPECT_TRUE(std::regex_search(told, std::regex(R"(\d{4}-\d\d-\d\d \d\d:\d\d:\d\d player 1 POST nickname: )")))
        << told;
}

TEST_F(LocalServerTest, TellsTheTime) {
    std::ifstream addresses("../content/texts/netTime.txt");
    CodeBundle::Of("configs")->texts["netTime"].assign(std::istreambuf_iterator(addresses), {});
    for (const std::size_t source : {1, 2}) {
        std::int64_t time = -1;
        TimeUtil::NetTIme()[source]->GetNowTime([&time](std::int64_t told) { time = told; });
        ASSERT_TRUE(Until([&time] { return time >= 0; }));
        EXPECT_NEAR(static_cast<double>(time), static_cast<double>(engine::Clock::UnixMs()), 60'000) << source;
    }
}

TEST_F(LocalServerTest, ItsLogNeverFillsTheDisk) {
    const std::string path = folder + "server.log";
    std::ofstream(path, std::ios::app) << std::string(6 << 20, 'x');
    EXPECT_TRUE(Until([&path] { return std::filesystem::file_size(path) < 1000; }));
    ASSERT_TRUE(Login());
    EXPECT_TRUE(Until([&path] { return std::filesystem::file_size(path) > 0; })) << "it goes on";
}

TEST_F(LocalServerTest, ItsLogGoesOnAfterAFailure) {
    LocalServer::Files files = Files("duskvale-server");
    files.database = folder + "other.db";
    files.log = folder + "pipe";
    ASSERT_EQ(mkfifo(files.log.c_str(), 0600), 0);
    const auto listen = [&files] { return open(files.log.c_str(), O_RDWR | O_NONBLOCK | O_CLOEXEC); };
    int log = listen();
    const LocalServer other(files);
    const auto ask = [&](const std::string& page) {
        bool isAnswered = false;
        client->Send({.url = other.Address() + page}, [&](const engine::HttpResponse&) { isAnswered = true; });
        EXPECT_TRUE(Until([&] { return isAnswered; }));
    };
    close(log);
    ask("unheard");  // nothing can be written
    log = listen();
    ask("heard");
    std::string told(10000, ' ');
    EXPECT_GT(read(log, told.data(), told.size()), 0);
    EXPECT_NE(told.find(": heard"), std::string::npos) << told;
    close(log);
}

TEST_F(LocalServerTest, AServerThatIsGoneAndBackLosesNothing) {
    ASSERT_TRUE(Login()) << log;
    server.reset();
    EXPECT_FALSE(std::filesystem::exists(folder + "players.db-wal")) << "an earlier copy can take the file's place";
    SendEventLogic::Ask(Requests::GuideComplete{5});
    ASSERT_TRUE(Until([this] { return !host->tips.empty(); }));
    EXPECT_THROW(LocalServer(Files("no-such-program")), std::runtime_error);
    server = std::make_unique<LocalServer>(Files("duskvale-server"));
    HttpEventSender::Host = server->Address();
    EXPECT_TRUE(Until([] { return UserInfoData::Instance->guideState == "5"; })) << log;
    EXPECT_EQ(host->syncs, 2);
}

}  // namespace
}  // namespace duskvale
