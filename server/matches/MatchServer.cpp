#include "server/matches/MatchServer.h"

#include <chrono>
#include <mutex>
#include <set>
#include <thread>
#include <utility>

#include "engine/base/Log.h"
#include "game/data/config/GameConfig.h"
#include "game/framework/base/Session.h"
#include "server/matches/PlayerLinks.h"

namespace duskvale::server {

struct MatchServer::Content {
    Content(int port, Players given, Matches::Limits limits)
        : players(std::move(given)),
          links(context, port,
                {players.whoIs, [this](int player) { matches.Arrived(player); },
                 [this](int player, const Frame& frame) { matches.Said(player, frame); },
                 [this](int player, bool isBroken) { matches.Left(player, isBroken); }},
                {}),
          clock(context),
          matches({[this](int player, std::int16_t type, const std::string& text) {
                       return links.Send(player, type, text);
                   },
                   [this](int player, const PvpMatchReq& wanted) { return Enter(player, wanted); }, players.computer,
                   players.standing, players.finish},
                  limits) {
        Tick();
        thread = std::thread([this] { context.run(); });
    }
    ~Content() {
        context.stop();
        thread.join();
        if (knowsRules) Session::EndGame();
    }

    // The rules are learnt when somebody first wants to play: the start of the server must not wait for them.
    Matches::Admission Enter(int player, const PvpMatchReq& wanted) {
        if (!std::exchange(knowsRules, true)) Referee::Learn(players.tables());
        // His board would be another one than the referee's, in every turn.
        if (!wanted.tables.empty() && wanted.tables != GameConfig::digest) return "游戏内容已更新，请重新打开游戏";
        return players.enter(player, wanted);
    }

    void Tick() {
        clock.expires_after(std::chrono::milliseconds(250));
        clock.async_wait([this](const asio::error_code& error) {
            if (error) return;
            engine::Log::Guard([this] { matches.Tick(); });
            NoteAwaited();
            Tick();
        });
    }

    // The matches wait for the players' file, and a login that asks for them holds it: it must not wait in turn.
    void NoteAwaited() {
        std::set<int> now = matches.Awaited();
        const std::lock_guard lock(mutex);
        awaited.swap(now);
    }

    const Players players;
    std::mutex mutex;
    std::set<int> awaited;
    asio::io_context context;
    PlayerLinks links;
    asio::steady_timer clock;
    Matches matches;
    bool knowsRules = false;
    std::thread thread;
};

MatchServer::MatchServer(int port, Players players, Matches::Limits limits)
    : content(std::make_unique<Content>(port, std::move(players), limits)) {}
MatchServer::~MatchServer() = default;

int MatchServer::Port() const {
    return content->links.Port();
}

bool MatchServer::Awaits(int player) const {
    const std::lock_guard lock(content->mutex);
    return content->awaited.contains(player);
}

}  // namespace duskvale::server
