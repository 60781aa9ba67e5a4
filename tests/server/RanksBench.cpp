// Run from the build folder, beside the packed content.
#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/framework/base/Guid.h"
#include "game/framework/base/Tools.h"
#include "server/Calendar.h"
#include "server/Catalogue.h"
#include "server/GameServer.h"
#include "server/matches/Standings.h"
#include "server/ranks/Ranks.h"
#include "server/store/Accounts.h"
#include "server/store/Player.h"
#include "server/store/Sql.h"
#include "tests/server/WebClient.h"

namespace duskvale::server {
namespace {

using engine::Json;

Json Content(const char* name) {
    std::ifstream file(std::string("content/") + name);
    return Json::parse(file);
}

// Somebody who has come some way.
void Fill(Player& player, int number) {
    player.Set(Block::User, "nickName", "player" + std::to_string(number));
    for (int id = 1; id <= 60; ++id) {
        player.Set(Block::Cards, id, 1 + (number + id) % 5);
        player.Set(Block::Achievements, id, 1);
        player.Set(Block::Monsters, id, (number + id) % 4);
        player.Set(Block::Goods, id, number);
    }
    player.Set(Block::Chapters, 1, {{"i", 1}, {"um", 3}, {"un", 6}, {"sp", {number % 500, number % 300}}});
    player.Set(Block::Matches, "standing",
               {{"stars", number % 400},
                {"played", 20},
                {"week", WeekOf(engine::Clock::UnixMs())},
                {"uses", {{"1", 5}, {"2", 7}}}});
}

// A server with so many players, and one of them who asks.
class Crowd {
  public:
    explicit Crowd(int players) : folder(std::filesystem::temp_directory_path() / ("duskvale-" + NewGuid())) {
        engine::Log::SetReceiver([](engine::LogKind, const std::string&, const std::string&) {});
        std::filesystem::create_directories(folder);
        const std::string file = (folder / "players.db").string();
        {
            Database database(file);
            Accounts accounts(database);
            Transaction transaction(database);
            for (int i = 0; i < players; ++i) {
                Player player(database, *accounts.Find(3, "player" + std::to_string(i), "secret"));
                Fill(player, i);
                player.Save();
            }
            transaction.Commit();
        }
        const std::int64_t before = engine::Clock::MonotonicMs();
        server = std::make_unique<GameServer>(file, Content("config.json"), Content("server.json"));
        startMs = static_cast<double>(engine::Clock::MonotonicMs() - before);
        server->Start();
        http = std::make_unique<WebClient>(server->Address());
        const Json login = {{"channelId", 3}, {"channelUserId", "player50"}, {"sId", "secret"}, {"zoneId", 1}};
        token =
            Tools::DecodeStringDataJson(Json::parse(Post("loginZone", login))[0]["data"].get<std::string>())["token"];
    }
    ~Crowd() {
        http.reset();
        server.reset();
        std::filesystem::remove_all(folder);
    }
    std::string Post(const std::string& path, const Json& body) {
        const WebClient::Answer answer = http->Post("/server/client/" + path, {{"clientToken", token}}, body.dump());
        if (answer.status != 200) throw std::runtime_error(path + " was not answered: " + answer.body);
        return answer.body;
    }

    double startMs = 0;
    const std::filesystem::path folder;

  private:
    std::unique_ptr<GameServer> server;
    std::unique_ptr<WebClient> http;
    std::string token;
};

// A page of a leaderboard, as its window asks for it: 2 strength, 5 matches.
void RankPage(benchmark::State& state) {
    Crowd crowd(10000);
    const Json page = {{{"rankType", state.range(0)}, {"start", 20}, {"end", 29}, {"self", 1}}};
    for (auto _ : state) benchmark::DoNotOptimize(crowd.Post("sd/rank", page));
    state.counters["ms to start the server"] = crowd.startMs;
}
BENCHMARK(RankPage)->Arg(2)->Arg(5)->Unit(benchmark::kMillisecond);

// What the lobby of matches shows of a player, told at each of his logins and after each match.
void MatchStanding(benchmark::State& state) {
    const Crowd crowd(10000);
    const Catalogue catalogue(Content("config.json"), Content("server.json"));
    Database database((crowd.folder / "players.db").string());
    PrepareRanks(database, catalogue);
    const Player player(database, 50);
    const std::int64_t now = engine::Clock::UnixMs();
    for (auto _ : state) benchmark::DoNotOptimize(StandingOf(player, database, catalogue, now));
}
BENCHMARK(MatchStanding)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace duskvale::server
