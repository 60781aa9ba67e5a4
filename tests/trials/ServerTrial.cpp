#include <atomic>
#include <fstream>
#include <iostream>
#include <random>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/protocol/HttpEventConfig.h"
#include "tests/server/Fixture.h"
#include "tests/trials/Ways.h"

// The server with its real tables, under requests that no honest game sends, and under many at once.

namespace duskvale::server {
namespace {

class Server : public ServerTest {
  protected:
    Server() {
        engine::Log::SetReceiver([this](engine::LogKind kind, const std::string& text, const std::string&) {
            if (kind == engine::LogKind::Error && text.find("failed") != std::string::npos) ADD_FAILURE() << text;
        });
        // Two players with the same requests must get the same.
        engine::Json rules = ReadFile("content/server.json");
        for (engine::Json& group : rules["rewardGroups"]) {
            group.erase(group.begin() + 1, group.end());
            if (group[0].contains("ids")) group[0]["ids"].erase(group[0]["ids"].begin() + 1, group[0]["ids"].end());
        }
        rules["run"]["fragmentsPer100"] = 0;
        StartServer(ReadFile("content/config.json"), rules);
    }
    ~Server() override {
        server.reset();
        engine::Log::SetReceiver({});
    }

    static engine::Json ReadFile(const std::string& path) { return engine::Json::parse(std::ifstream(path)); }
    std::unique_ptr<WebClient> Connect() { return std::make_unique<WebClient>(server->Address()); }
    // All that belongs to the player who is logged in.
    engine::Json Belongings() {
        engine::Json all;
        for (const Envelope& envelope : Read(Get("sd/syncData"))) {
            engine::Json data = envelope.data;
            if (data.is_object() && data.contains("data")) data = data["data"];
            // Whose they are, and when his stamina last grew.
            if (data.is_object()) data.erase("userId"), data.erase("lastTime");
            if (data.is_array())
                for (engine::Json& each : data)
                    if (each.is_object()) each.erase("userId");
            all[std::to_string(envelope.event)] = data;
        }
        return all;
    }
};

// Numbers at their limits, wrong types, and what a parser may trip over.
engine::Json Odd(std::mt19937& random, int depth = 0) {
    static const engine::Json odd[] = {0,
                                       1,
                                       -1,
                                       2,
                                       5,
                                       2147483647,
                                       -2147483648LL,
                                       9223372036854775807LL,
                                       1e300,
                                       0.5,
                                       true,
                                       nullptr,
                                       "",
                                       "1",
                                       "-1",
                                       "'; DROP TABLE players; --",
                                       "../../etc/passwd",
                                       std::string(5000, 'a'),
                                       "\xe6\x9a\xae\xe8\xb0\xb7",
                                       std::string("a\0b", 3)};
    const std::size_t pick = random() % (std::size(odd) + 2);
    if (pick < std::size(odd) || depth > 3) return odd[pick % std::size(odd)];
    engine::Json list = engine::Json::array();
    for (unsigned i = random() % 5; i > 0; --i) list.push_back(Odd(random, depth + 1));
    return pick == std::size(odd) ? list : engine::Json{{"id", list}, {"1", Odd(random, depth + 1)}};
}

std::string OddBody(std::mt19937& random) {
    static const char* const members[] = {
        "gameId",  "gameMode",  "chapter",      "nodeNo",         "roleId", "cardSet", "id",       "setName",
        "cardId",  "level",     "lv",           "difficultyMode", "exp",    "mapLv",   "gameData", "overType",
        "node",    "difficult", "refreshCount", "unlockMonster",  "sId",    "zoneId",  "index",    "version",
        "goodsId", "num"};
    engine::Json body = Odd(random);
    if (random() % 4 != 0) {
        body = engine::Json::object();
        for (const char* member : members) {
            if (random() % 3 != 0) body[member] = random() % 2 ? engine::Json(random() % 6) : Odd(random);
        }
    }
    std::string text = body.dump(-1, ' ', false, engine::Json::error_handler_t::replace);
    if (random() % 10 == 0) text.resize(random() % (text.size() + 1));
    if (random() % 10 == 0 && !text.empty()) text[random() % text.size()] = static_cast<char>(random());
    return text;
}

TEST_F(Server, AnswersWhateverItIsAsked) {
    Login("victim");
    const engine::Json before = Belongings();
    const int requests = Times(42000);
    std::atomic<int> failed = 0, done = 0;
    std::vector<std::thread> strangers;
    for (unsigned i = 0; i < 3; ++i) {
        strangers.emplace_back([&, i] {
            std::mt19937 random(i + 1);
            const auto client = Connect();
            std::string key;
            while (done++ < requests) {
                const auto& all = HttpEventConfig::All();
                const HttpEventConfig& at = *all[random() % all.size()];
                if (key.empty() || random() % 200 == 0) {
                    const auto login = client->Post("/server/client/loginZone", {},
                                                    Credentials("stranger" + std::to_string(i)).dump());
                    if (login.status == 200) key = Data(Read(login), 10000).value("token", "");
                }
                const WebClient::Headers headers = {{"clientToken", random() % 50 ? key : "guess"}};
                const std::string path = "/server/client/" + at.path;
                const WebClient::Answer answer =
                    at.method == HttpEventConfig::Get
                        ? client->Get(path + "?id=" + std::to_string(random()) + "&goodsVersion=x", headers)
                        : client->Post(path, headers, OddBody(random));
                if (answer.status != 200 && answer.status != 401) {
                    ++failed;
                    std::cout << at.path << " " << answer.status << "\n";
                }
            }
        });
    }
    for (std::thread& stranger : strangers) stranger.join();
    EXPECT_EQ(failed, 0);
    EXPECT_EQ(Belongings(), before) << "nobody reaches what is another's";
    std::cout << requests << " hostile requests, " << failed << " not answered\n";
}

TEST_F(Server, GivesAndTakesOnceWhenAskedAtOnce) {
    constexpr int atOnce = 60;
    struct Kind {
        const char* path;
        engine::Json body;
        bool sameId = false;
    };
    const engine::Json start = {{"gameMode", 1}, {"chapter", 1},        {"nodeNo", 1},
                                {"roleId", 1},   {"difficultyMode", 0}, {"cardSet", 1}};
    // What is asked one after another by "single" and at once by "crowd" must leave the same behind.
    std::vector<engine::Json> left[2];
    int slot = 0;
    for (const char* user : {"single", "crowd"}) {
        Login(user);
        const engine::Json run = StartRun();
        ASSERT_FALSE(run.is_null());
        const Kind kinds[] = {{"gameOver", Report(run, 1, 1)},
                              {"nodeReward", {{"chapter", 1}, {"node", 1}, {"difficult", 0}}},
                              {"refreshStore", {{"refreshCount", 1}}},
                              {"cardUpgrade", {{"cardId", 1}, {"level", 1}}},
                              {"roleUpgrade", {{"roleId", 1}, {"lv", 1}}},
                              {"cardset", {{"id", -1}, {"setName", "a"}, {"cardId", {1, 7, 17, 37}}}, true},
                              {"buyGoods", 2, true},
                              {"buyGoods", 1},
                              {"gameStart", start},
                              {"gameStart", start, true}};
        for (const Kind& kind : kinds) {
            const auto ask = [&, this](int i) {
                WebClient::Headers headers = {{"clientToken", token}};
                headers["requestId"] = std::string(kind.path) + (kind.sameId ? "same" : std::to_string(i));
                const auto answer =
                    Connect()->Post(std::string("/server/client/") + kind.path, headers, kind.body.dump());
                EXPECT_EQ(answer.status, 200) << kind.path;
            };
            std::vector<std::thread> crowd;
            for (int i = 0; i < atOnce; ++i) {
                if (slot == 0)
                    ask(i);
                else
                    crowd.emplace_back(ask, i);
            }
            for (std::thread& thread : crowd) thread.join();
            left[slot].push_back(Belongings());
            left[slot].push_back(Data(Read(Get("sd/hunhuo")), 20011)["now"]);
        }
        ++slot;
    }
    ASSERT_EQ(left[0].size(), left[1].size());
    for (std::size_t i = 0; i < left[0].size(); ++i) EXPECT_EQ(left[0][i], left[1][i]) << i;
}

TEST_F(Server, CarriesManyPlayersWithKeptConnections) {
    constexpr int players = 200, seconds = 20;
    std::atomic<int> answered = 0, failed = 0;
    std::atomic<bool> isOver = false;
    std::atomic<std::int64_t> longest = 0;
    std::vector<std::thread> crowd;
    for (int i = 0; i < players; ++i) {
        crowd.emplace_back([&, i] {
            const auto client = Connect();
            const auto login =
                client->Post("/server/client/loginZone", {}, Credentials("p" + std::to_string(i)).dump());
            if (login.status != 200) {
                ++failed;
                return;
            }
            const WebClient::Headers headers = {{"clientToken", Data(Read(login), 10000).value("token", "")}};
            while (!isOver) {
                const std::int64_t before = engine::Clock::MonotonicMs();
                const auto answer = client->Get("/server/client/sd/hunhuo", headers);
                const std::int64_t took = engine::Clock::MonotonicMs() - before;
                for (std::int64_t held = longest; took > held && !longest.compare_exchange_weak(held, took);) {
                }
                answer.status == 200 ? ++answered : ++failed;
                if (answer.status == 0) std::cout << "no answer after " << took << " ms\n";
            }
        });
    }
    std::this_thread::sleep_for(std::chrono::seconds(seconds));
    isOver = true;
    for (std::thread& thread : crowd) thread.join();
    EXPECT_EQ(failed, 0);
    EXPECT_GT(answered, players * seconds / 10);
    std::cout << answered / seconds << " requests a second, " << failed << " failed, the longest took " << longest
              << " ms\n";
}

}  // namespace
}  // namespace duskvale::server
