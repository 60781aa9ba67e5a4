// Run from the build folder, beside the packed content.
#include <benchmark/benchmark.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>

#include "engine/base/Log.h"
#include "game/framework/base/Guid.h"
#include "game/framework/base/Tools.h"
#include "game/protocol/Codes.h"
#include "game/protocol/link/FrameLink.h"
#include "server/GameServer.h"
#include "tests/rules/MatchPlayer.h"
#include "tests/server/WebClient.h"

namespace duskvale::server {
namespace {

namespace Asked = Constants::SocketSendEvent;
namespace Told = Constants::SocketReceiveEvent;

engine::Json Content(const char* name) {
    std::ifstream file(std::string("content/") + name);
    return engine::Json::parse(file);
}

// The server in a process of its own, as the rules know only one run at a time.
class ServerProcess {
  public:
    // Two pipes join the processes. Through address the child tells its port, and nothing is ever
    // written into end: its closing is the sign to stop.
    ServerProcess() : folder(std::filesystem::temp_directory_path() / ("duskvale-" + NewGuid())) {
        std::filesystem::create_directories(folder);
        int address[2], end[2];
        if (pipe(address) != 0 || pipe(end) != 0) throw std::runtime_error("no pipe");
        child = fork();
        if (child == 0) {
            // If the child kept its own copy of the writing end, its read would not see the pipe
            // close when the parent closes it.
            close(end[1]);
            Serve(address[1], end[0]);
            // _exit passes over the exit handlers and static destructors that the child has copied
            // from the parent.
            _exit(0);
        }
        // With this copy closed, a child that dies before it has written makes the read below
        // return 0, which throws instead of waiting for ever.
        close(address[1]);
        close(end[0]);
        stop = end[1];
        if (read(address[0], &port, sizeof port) != sizeof port) throw std::runtime_error("no server");
        close(address[0]);
    }
    ~ServerProcess() {
        // The order matters: closing the pipe lets the read in Serve return, waitpid waits until
        // the server is gone, and only then is its folder removed.
        close(stop);
        waitpid(child, nullptr, 0);
        std::filesystem::remove_all(folder);
    }

    int port = 0;

  private:
    // Runs in the child. The port travels as a raw int, which both ends read alike as they are the
    // same program. The read blocks until the parent closes its end or dies; whatever it returns,
    // server is destroyed on the way out.
    void Serve(int address, int end) const {
        GameServer server((folder / "players.db").string(), Content("config.json"), Content("server.json"));
        server.Start();
        const int bound = std::stoi(server.Address().substr(std::string("http://127.0.0.1:").size()));
        char nothing;
        if (write(address, &bound, sizeof bound) == sizeof bound && read(end, &nothing, 1) < 0) return;
    }

    const std::filesystem::path folder;
    pid_t child = 0;
    int stop = -1;
};

// Filled by Crowd::Hear. heard counts the copies of an action that have come to the two players,
// so 2 means that both know it.
struct Match {
    // The record of each player, and what both know.
    std::map<int, GameStartResult> starts;
    std::vector<PvpActionVo> actions;
    int heard = 0;
    bool isOver = false;
};

// Both players of so many matches.
class Crowd {
  public:
    // Everybody logs in before the first one enters. Each player's own start is counted, so ten
    // matches are ready when found is 20.
    Crowd(int port, int matches) : http("http://127.0.0.1:" + std::to_string(port)), port(port) {
        std::map<int, std::string> tokens;
        for (int i = 0; i < 2 * matches; ++i) tokens.insert(Login("player" + std::to_string(i)));
        for (const auto& [player, token] : tokens) Enter(player, token);
        Until([&] { return found == 2 * matches; });
    }

    // One action in each match, all at once. The seconds until all have come back to both players.
    double ActEverywhere() {
        // A sign of life from everybody, also from those who have no action to send in this round.
        for (const auto& [player, link] : links) link->Send(Asked::HeartBeat, "");
        std::vector<std::pair<int, std::string>> messages;
        for (auto& [id, match] : matches) {
            const auto message = match.isOver ? std::nullopt : Choose(match);
            // A match without an action counts as heard from the start, or the wait below would
            // not end.
            match.heard = message ? 0 : 2;
            if (message) messages.push_back(*message);
        }
        // The actions have been chosen above, so the time spent on thinking is not measured.
        return Seconds([&] {
            for (const auto& [player, text] : messages) links[player]->Send(Asked::Action, text);
            Until([&] {
                return std::all_of(matches.begin(), matches.end(),
                                   [](const auto& each) { return each.second.heard >= 2; });
            });
        });
    }
    // One action in one match while the others think.
    double ActOnce(std::size_t place) {
        // place wraps round: with 10 matches, 23 means the fourth. If that match is over or has
        // nothing to play, the next one is tried.
        Match& match = std::next(matches.begin(), static_cast<std::ptrdiff_t>(place % matches.size()))->second;
        match.heard = 0;
        const auto message = match.isOver ? std::nullopt : Choose(match);
        if (!message) return ActOnce(place + 1);
        return Seconds([&] {
            links[message->first]->Send(Asked::Action, message->second);
            Until([&] { return match.heard >= 2; });
        });
    }

  private:
    template <class Do>
    static double Seconds(Do action) {
        const auto begin = std::chrono::steady_clock::now();
        action();
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
    }
    template <class Condition>
    void Until(Condition isTrue) {
        // Tests the condition after each handler, or after ten idle milliseconds, and throws when
        // it still fails after the last pass, which ends the benchmark instead of reporting a
        // wrong time.
        for (int i = 0; i < 100000 && !isTrue(); ++i) context.run_one_for(std::chrono::milliseconds(10));
        if (!isTrue()) throw std::runtime_error("the server does not answer");
    }

    std::pair<int, std::string> Login(const std::string& name) {
        const engine::Json login = {{"channelId", 3}, {"channelUserId", name}, {"sId", "secret"}, {"zoneId", 1}};
        const auto answer = http.Post("/server/client/loginZone", {}, login.dump());
        const engine::Json result =
            Tools::DecodeStringDataJson(engine::Json::parse(answer.body)[0]["data"].get<std::string>());
        return {result["userId"], result["token"]};
    }
    void Enter(int player, const std::string& token) {
        asio::ip::tcp::socket socket(context);
        socket.connect({asio::ip::address_v4::loopback(), static_cast<std::uint16_t>(port + 1)});
        auto& link = links[player] = std::make_shared<FrameLink>(std::move(socket), nullptr, 1u << 20);
        // The callback keeps this, so a Crowd has to stay where it was built.
        link->Open({[this, player](const Frame& frame) { Hear(player, frame); }, [](const std::string&) {}});
        // Login and search go out one after the other without waiting for a reply; the server gets
        // them in this order.
        link->Send(Asked::Login, token);
        link->Send(Asked::Match, R"({"roleId": 1, "cardSet": 1})");
    }
    void Hear(int player, const Frame& frame) {
        if (frame.type == Told::GameStart) {
            const auto start = engine::FromJson<GameStartResult>(engine::Json::parse(frame.text));
            // Both players are told the same gameId, which brings their two starts together in one
            // Match.
            matches[start.gameId].starts[player] = start;
            matchOf[player] = start.gameId;
            ++found;
        } else if (frame.type == Told::GameOver || frame.type == Told::GameOvered) {
            // Nobody hears of this match any more.
            Match& match = matches[matchOf[player]];
            match.isOver = true;
            match.heard = 2;
        } else if (frame.type == Told::Action) {
            // Each action comes twice, once to either player. With 4 stored, the first copy of
            // number 5 is appended; the second finds 5 stored and is only counted.
            Match& match = matches[matchOf[player]];
            ++match.heard;
            const auto action = engine::FromJson<PvpActionVo>(engine::Json::parse(frame.text));
            // Also the clock acts when a round takes long.
            if (action.ser > static_cast<int>(match.actions.size())) match.actions.push_back(action);
        }
    }
    // Plays the match again from its start and all actions so far to learn who is next, then lets
    // mind choose for him. An empty result means that there is nothing to send.
    std::optional<std::pair<int, std::string>> Choose(const Match& match) {
        const int player =
            Referee::Play(match.starts.begin()->second, match.starts.begin()->first, match.actions).nextPlayer;
        // After a fall nobody is next, also before the end has been told.
        const auto start = match.starts.find(player);
        if (start == match.starts.end()) return std::nullopt;
        std::optional<PvpActionVo> action = mind.Act(start->second, player, match.actions);
        // He lets his turn run out.
        if (!action) return std::nullopt;
        // Numbers begin at 1, so after 4 actions the next is 5. Hear relies on this when it tells
        // a new action from a second copy.
        action->ser = static_cast<int>(match.actions.size()) + 1;
        return std::pair(player, engine::ToJson(*action).dump());
    }

    // Stands before links, whose sockets must be gone before the context is.
    asio::io_context context;
    WebClient http;
    const int port;
    std::map<int, std::shared_ptr<FrameLink>> links;
    std::map<int, Match> matches;
    std::map<int, int> matchOf;
    MatchPlayer mind{1};
    int found = 0;
};

// From a player's device through the server to both devices, in matches that have gone on for a while.
void Action(benchmark::State& state) {
    // Forked first, so the child does not copy the world and the connections that are set up
    // below.
    const ServerProcess server;
    const RunWorld world;
    engine::Clock::Reset();
    Crowd crowd(server.port, static_cast<int>(state.range(0)));
    for (int i = 0; i < 10; ++i) crowd.ActEverywhere();
    std::size_t match = 0;
    double together = 0;
    // The measured time runs from sending one action to its second copy. UseManualTime makes the
    // library take this number in place of its own.
    for (auto _ : state) state.SetIterationTime(crowd.ActOnce(match++));
    constexpr int rounds = 5;
    // Adds up a fifth of each round, which gives the mean of the five in seconds.
    for (int i = 0; i < rounds; ++i) together += crowd.ActEverywhere() / rounds;
    state.counters["ms when all act at once"] = 1000 * together;
}
// The number of iterations is fixed because each uses up an action. With 10 matches each acts
// about ten times, with 100 about once, and with 1000 only about the first hundred act.
BENCHMARK(Action)->Arg(10)->Arg(100)->Arg(1000)->Iterations(100)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace duskvale::server
