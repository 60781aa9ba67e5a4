#include <fcntl.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <random>
#include <set>
#include <thread>

#include "engine/base/Json.h"
#include "game/data/stores/CardSetData.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "server/store/Sql.h"
#include "tests/trials/Ways.h"

// The game, its server or both are killed at any moment; the next start must find everything, and everything once.

extern char** environ;

using duskvale::server::Database;
using duskvale::server::Statement;
using engine::Json;
namespace fs = std::filesystem;

namespace {

constexpr const char* ledgerFile = "/ledger";

void Sleep(int ms) {
    std::this_thread::sleep_for(std::chrono::milliseconds(ms));
}

// What the player has seen done, and so must find again.
void Note(const std::string& folder, const std::string& what, int number) {
    std::ofstream(folder + ledgerFile, std::ios::app) << what << " " << number << std::endl;
}

}  // namespace

int PlayUntilKilled(const char* folder, unsigned seed) {
    std::mt19937 random(seed);
    Game game{std::string(folder)};
    game.Expect("");
    ReachLobby(game);
    const auto deck = [] { return duskvale::CardSetData::GetCardSet(1); };
    while (true) {
        if (const int run = StartQuietly(game)) {
            game.Wait(0.1 * static_cast<double>(random() % 3));
            WinQuietly(run);
            // The writer needs a moment, much less than the victory is on the screen.
            game.Wait(0.04);
            Sleep(50);
            Note(folder, "reported", run);
        }
        const int number = std::atoi(deck()->setName.c_str()) + 1;
        duskvale::CardSetNode changed = *deck();
        changed.setName = std::to_string(number);
        duskvale::SendEventLogic::Ask(duskvale::Requests::EditCardSet{changed});
        game.Wait(0.1);
        if (deck()->setName == changed.setName) Note(folder, "deck", number);
    }
}

pid_t PlayElsewhere(const std::string& folder, unsigned seed) {
    std::string words[] = {"/proc/self/exe", "play", folder, std::to_string(seed)};
    char* arguments[] = {words[0].data(), words[1].data(), words[2].data(), words[3].data(), nullptr};
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    const std::string log = folder + ".player.log";
    posix_spawn_file_actions_addopen(&actions, 1, log.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0644);
    posix_spawn_file_actions_adddup2(&actions, 1, 2);
    pid_t player = 0;
    posix_spawn(&player, words[0].c_str(), &actions, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&actions);
    return player;
}

namespace {

pid_t ServerOf(pid_t player) {
    const std::string id = std::to_string(player);
    std::ifstream children("/proc/" + id + "/task/" + id + "/children");
    pid_t server = 0;
    children >> server;
    return server;
}

// What each player owns beyond the rewards of his runs; it never changes here.
Json Unearned(Database& players) {
    Json goods = Json::object();
    Statement blocks = players.Prepare("SELECT data FROM blocks WHERE name = 'goods'");
    if (blocks.Step()) goods = Json::parse(blocks.Text(0));
    // A role keeps the experience of its runs until it has enough for its next level.
    const std::string experience = "10";
    Statement roles = players.Prepare("SELECT data FROM blocks WHERE name = 'roles'");
    if (roles.Step())
        for (const Json& role : Json::parse(roles.Text(0)))
            goods[experience] = goods.value(experience, 0) + role.value("exp", 0);
    Statement results = players.Prepare("SELECT result FROM runs WHERE result IS NOT NULL");
    while (results.Step()) {
        const Json result = Json::parse(results.Text(0));
        for (const Json& reward : result["reward"]) {
            const std::string id = std::to_string(reward["id"].get<int>());
            goods[id] = goods.value(id, 0) - reward["num"].get<int>();
        }
    }
    for (auto item = goods.begin(); item != goods.end();) item = *item == 0 ? goods.erase(item) : std::next(item);
    return goods;
}

}  // namespace

TEST(Kill, LosesNothingAndGivesNothingTwice) {
    const std::string folder = "trial-saves/kill";
    fs::remove_all(folder);
    fs::create_directories(folder);
    std::string name;
    {
        Game game(folder);
        name = ReachLobby(game);
    }
    const std::string file = folder + "/players.db";
    const Json before = [&] {
        Database players(file);
        // The hero never tires.
        players.Run(
            "INSERT OR REPLACE INTO blocks (player, name, version, data)"
            " SELECT id, 'stamina', 1, '{\"points\": 1000000, \"since\": 0}' FROM players");
        return Unearned(players);
    }();

    std::mt19937 random(static_cast<unsigned>(getpid()));
    const int times = Times(60);
    int ofServer = 0, orphans = 0;
    for (int i = 0; i < times; ++i) {
        const pid_t player = PlayElsewhere(folder, random());
        Sleep(static_cast<int>(random() % 4000));
        const pid_t server = ServerOf(player);
        const unsigned victim = random() % 3;
        if (victim != 0 && server > 0) {
            kill(server, SIGKILL);
            ++ofServer;
            if (victim == 1) Sleep(static_cast<int>(random() % 1500));
        }
        const pid_t last = ServerOf(player);
        int state = 0;
        EXPECT_EQ(waitpid(player, &state, WNOHANG), 0)
            << "the player ended by himself, see " << folder << ".player.log";
        kill(player, SIGKILL);
        waitpid(player, &state, 0);
        const auto lives = [last] { return last > 0 && fs::exists("/proc/" + std::to_string(last) + "/exe"); };
        for (int wait = 0; lives() && wait < 5000; wait += 100) Sleep(100);
        if (lives()) ++orphans;
        Database players(file);
        EXPECT_EQ(Unearned(players), before) << "after kill " << i;
    }
    EXPECT_EQ(orphans, 0);

    {
        Game game(folder);
        EXPECT_EQ(ReachLobby(game), name);
        game.Wait(5);  // what still waited arrives
    }
    Database players(file);
    EXPECT_EQ(Unearned(players), before);
    std::set<int> reported;
    int deck = 0, number = 0;
    std::ifstream ledger(folder + ledgerFile);
    for (std::string what; ledger >> what >> number;)
        what == "deck" ? (void)(deck = number) : (void)reported.insert(number);
    int lost = 0;
    for (const int run : reported) {
        if (!players.Prepare("SELECT 1 FROM runs WHERE id = ? AND result IS NOT NULL", run).Step()) ++lost;
    }
    EXPECT_EQ(lost, 0) << "victories";
    Statement decks = players.Prepare("SELECT data FROM blocks WHERE name = 'cardSets'");
    ASSERT_TRUE(decks.Step());
    EXPECT_GE(std::stoi(Json::parse(decks.Text(0))["1"]["setName"].get<std::string>()), deck);
    std::cout << times << " kills, " << ofServer << " with the server; " << reported.size() << " runs and " << deck
              << " changes of a deck, " << lost << " lost\n";
}
