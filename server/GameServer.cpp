#include "server/GameServer.h"

#include <sys/socket.h>
#include <unistd.h>

#include <fstream>
#include <iterator>
#include <mutex>
#include <optional>
#include <random>
#include <thread>
#include <utility>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/protocol/Codes.h"
#include "game/protocol/HttpEventConfig.h"
#include "server/Calendar.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/HttpServer.h"
#include "server/Routes.h"
#include "server/Rules.h"
#include "server/handlers/RoleInfo.h"
#include "server/handlers/Tasks.h"
#include "server/matches/Computers.h"
#include "server/matches/MatchServer.h"
#include "server/matches/Standings.h"
#include "server/ranks/Ranks.h"
#include "server/ranks/WeekScores.h"
#include "server/store/Accounts.h"
#include "server/store/LogOnDisk.h"
#include "server/store/Player.h"
#include "server/store/Sql.h"
#include "server/store/Tables.h"

namespace duskvale::server {
namespace {

const std::string requestRoot = "/server/client/";
const std::string bundlePath = "/server/configFileInfo/download/";

// An envelope that no handler of the game takes: its message is shown to the player.
std::string Refusal(const std::string& message) {
    Reply reply;
    reply.Fail(0, Constants::ReplyStatus::Refused, message);
    return reply.Body();
}

// A plain text for a browser, whose first line is its title.
std::string Page(const std::string& text) {
    std::string safe;
    for (const char each : text) {
        if (each == '&')
            safe += "&amp;";
        else if (each == '<')
            safe += "&lt;";
        else
            safe += each;
    }
    return "<!DOCTYPE html><html lang=\"zh\"><meta name=\"viewport\" content=\"width=device-width\"><title>" +
           safe.substr(0, safe.find('\n')) +
           "</title><body style=\"margin:1.5em auto;max-width:40em;padding:0 1em;font:1em/1.7 sans-serif;"
           "white-space:pre-wrap\">" +
           safe + "</body></html>";
}

}  // namespace

struct GameServer::Content {
    Content(const std::string& databasePath, engine::Json tables, const engine::Json& rules)
        : database(databasePath), disk(databasePath), accounts(database), catalogue(std::move(tables), rules) {
        PrepareTables(database, catalogue);
        if (disk.isOpen()) database.Run("PRAGMA synchronous = NORMAL");  // Answer waits for the disk itself
    }

    void Answer(const httplib::Request& request, httplib::Response& response) {
        const std::string path = request.path.substr(requestRoot.size());
        const Route* route = FindRoute(request.method, path);
        const std::string name = request.method + " " + path;
        if (!route) {
            engine::Log::Error("an unknown request: " + path);
            response.set_content(Refusal("本地服务器尚不支持该请求: " + path), "application/json");
            return;
        }
        try {
            {
                // One request at a time: the database has one connection, and one player seldom sends two at once.
                const std::lock_guard lock(mutex);
                Handle(*route, name, request, response);
            }
            if (request.method != "GET") disk.Wait();
        } catch (const BadRequest& error) {
            engine::Log::Warning(name + ": refused: " + error.what());
            response.set_content(Refusal(error.what()), "application/json");
        } catch (const std::exception& error) {
            engine::Log::Error(name + ": failed: " + error.what());
            response.status = 500;
            response.set_content("the request failed; the server's log says why", "text/plain");
        }
    }

    void Handle(const Route& route, const std::string& name, const httplib::Request& request,
                httplib::Response& response) {
        const std::int64_t now = engine::Clock::UnixMs();
        if (const int today = DayOf(now); today != ranksDay) {
            BeginEndlessDay(database, catalogue, now);
            ranksDay = today;
        }
        Transaction transaction(database);
        std::optional<Player> player;
        const std::string requestId = request.get_header_value("requestId");
        if (!route.at->Is(HttpEventConfig::NoLogin)) {
            const Accounts::Holder holder = accounts.FindSession(request.get_header_value("clientToken"));
            if (holder.session == Accounts::Session::Unknown) {
                response.status = 401;
                return;
            }
            if (holder.session == Accounts::Session::Superseded) {
                Reply reply;
                reply.Add(Constants::ReceiveEventCode::TokenError,
                          engine::Json::object({{"msg", "账号已在其他地方登录"}}));
                response.set_content(reply.Body(), "application/json");
                return;
            }
            if (!requestId.empty()) {
                if (const auto answer = accounts.Answer(holder.player, requestId)) {
                    engine::Log::Info(name + ": answered again");
                    response.set_content(*answer, "application/json");
                    return;
                }
            }
            player.emplace(database, holder.player);
        }
        Call call{database, accounts, catalogue, now, request.body};
        for (const auto& [key, value] : request.params) call.query[key] = value;
        call.player = player ? &*player : nullptr;
        const bool hasNewTasks = player && BeginTasks(call);
        route.answer(call);
        if (hasNewTasks) SendTasks(call);
        const std::string body = call.reply.Body();
        if (player) {
            if (player->Save()) NoteRanks(database, *player, catalogue);
            if (!requestId.empty() && request.method != "GET") accounts.KeepAnswer(player->Id(), requestId, body);
        }
        transaction.Commit();
        engine::Log::Info(std::to_string(now / 1000) + (player ? " player " + std::to_string(player->Id()) : "") + " " + name +
                          ": " + call.reply.Summary());
        response.set_content(body, "application/json");
    }

    // Whose login it is, for the connections of live matches.
    std::optional<int> WhoIs(const std::string& token) {
        const std::lock_guard lock(mutex);
        const Accounts::Holder holder = accounts.FindSession(token);
        return holder.session == Accounts::Session::Valid ? std::optional(holder.player) : std::nullopt;
    }

    // With which role and deck he comes into a match.
    Matches::Admission Enter(int id, const PvpMatchReq& wanted) {
        const std::lock_guard lock(mutex);
        const Player player(database, id);
        const engine::Json& deck = player.Get(Block::CardSets, wanted.cardSet);
        if (player.Get(Block::Roles, wanted.roleId).is_null()) return "角色尚未解锁，请重新选择角色";
        if (deck.is_null()) return "卡组不存在，请重新选择卡组";
        const UserPvpInfo standing = StandingOf(player, database, catalogue, engine::Clock::UnixMs());
        Matches::Entrant entrant{RoleInfo(player, catalogue, wanted.roleId), engine::FromJson<CardSetNode>(deck),
                                 standing.tier, standing.star};
        for (const int card : entrant.deck.cardId) entrant.cardLevels[card] = player.Number(Block::Cards, card);
        return entrant;
    }

    UserPvpInfo Standing(int player) {
        const std::lock_guard lock(mutex);
        return StandingOf(Player(database, player), database, catalogue, engine::Clock::UnixMs());
    }

    std::array<UserPvpInfo, 2> Finish(const Matches::Outcome& match) {
        const std::lock_guard lock(mutex);
        const std::int64_t now = engine::Clock::UnixMs();
        Transaction transaction(database);
        // Both are counted before either is ranked.
        std::array<std::optional<Player>, 2> people;
        for (const int side : {0, 1}) {
            const auto at = static_cast<std::size_t>(side);
            if (match.sides[at].whims > 0) continue;
            Player& player = people[at].emplace(database, match.sides[at].role.userId);
            const WeekScore reached = NoteMatch(player, database, catalogue, match, side, now);
            NoteWeekScore(database, WeekBoard::Matches, player.Id(), reached);
            player.Save();
            NoteRanks(database, player, catalogue);
        }
        std::array<UserPvpInfo, 2> standings;
        for (std::size_t side = 0; side < people.size(); ++side) {
            if (!people[side]) continue;
            standings[side] = StandingOf(*people[side], database, catalogue, now);
            NoteRank(*people[side], standings[side]);
            people[side]->Save();
        }
        transaction.Commit();
        return standings;
    }

    MatchServer::Players MatchPlayers() {
        return {[this](const std::string& token) { return WhoIs(token); },
                [this](int player, const PvpMatchReq& wanted) { return Enter(player, wanted); },
                [this](int tier) { return ComputerOfTier(catalogue, tier); },
                [this](int player) { return Standing(player); },
                [this](const Matches::Outcome& match) { return Finish(match); },
                [this] { return bundle; }};
    }

    Matches::Limits MatchLimits() const {
        const MatchRules& rules = catalogue.Rules().matches;
        return {1000 * rules.turnSeconds, 1000 * rules.openingSeconds, catalogue.Rules().settings.pvpRounds,
                1000 * rules.patienceSeconds};
    }

    // Live matches are on the next port after the requests. Both are below those that connections of this machine take,
    // so that a server that starts again is found where it was.
    void Listen(int wanted) {
        constexpr int first = 20000, last = 32000;
        std::random_device random;
        for (int tries = 0; !matches && tries < 200; ++tries) {
            if (std::exchange(port, 0) > 0) close(socket);
            const int next = wanted > 0 ? wanted : std::uniform_int_distribution(first, last)(random);
            if (http.bind_to_port("127.0.0.1", next)) {
                port = next;
                engine::Log::Guard(
                    [this] { matches = std::make_unique<MatchServer>(port + 1, MatchPlayers(), MatchLimits()); },
                    "no live matches");
            }
            // The game knows this port already, and can do without matches.
            if (wanted > 0) return;
        }
    }

    Database database;
    LogOnDisk disk;
    Accounts accounts;
    const Catalogue catalogue;
    std::string bundle;
    // Of the endless board.
    int ranksDay = -1;
    std::mutex mutex;
    HttpServer http;
    std::thread listener;
    // Listens for new connections.
    int socket = -1;
    int port = 0;
    // None when their port is taken.
    std::unique_ptr<MatchServer> matches;
};

GameServer::GameServer(const std::string& databasePath, engine::Json tables, const engine::Json& rules)
    : content(std::make_unique<Content>(databasePath, std::move(tables), rules)) {
    CheckRules(content->catalogue);
    HttpServer& http = content->http;
    http.set_socket_options([this](int socket) {
        // The library would share the port with another server, and each would get some of the requests.
        const int on = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
        content->socket = socket;
    });
    const auto answer = [this](const httplib::Request& request, httplib::Response& response) {
        content->Answer(request, response);
    };
    http.Get(bundlePath, [this](const httplib::Request&, httplib::Response& response) {
        response.set_content(content->bundle, "application/octet-stream");
    });
    // The time, for two kinds of readers: a script that sets an object, and an interface's answer.
    http.Get("/checktime", [](const httplib::Request&, httplib::Response& response) {
        response.set_content("time={\"t\":" + std::to_string(engine::Clock::UnixMs() / 1000) + "};", "text/javascript");
    });
    http.Get("/rest/api3.do", [](const httplib::Request&, httplib::Response& response) {
        const engine::Json time = {{"t", std::to_string(engine::Clock::UnixMs())}};
        response.set_content(engine::Json{{"ret", {"SUCCESS"}}, {"data", time}}.dump(), "application/json");
    });
    http.Get(requestRoot + ".*", answer);
    http.Post(requestRoot + ".*", answer);
}

GameServer::~GameServer() {
    Stop();
}

void GameServer::Start(int port) {
    content->Listen(port);
    if (content->port <= 0) throw std::runtime_error("port " + std::to_string(port) + " cannot be used");
    content->bundle = content->catalogue.Bundle(content->port + 1);
    // The library lets 5 wait for their connection; others would try again a second later.
    listen(content->socket, 500);
    content->listener = std::thread([this] { content->http.listen_after_bind(); });
    // Stop works only on a server that runs.
    while (!content->http.is_running()) std::this_thread::yield();
}

void GameServer::ServePictures(const std::string& folder) {
    if (!content->http.set_mount_point("/server/pictures", folder)) engine::Log::Warning("no pictures in " + folder);
}

void GameServer::ServePolicy(const std::string& file) {
    std::ifstream stream(file);
    if (!stream) return engine::Log::Warning("no privacy policy in " + file);
    content->http.Get("/server/privacyPolicy", [page = Page({std::istreambuf_iterator<char>(stream), {}})](
                                                   const httplib::Request&, httplib::Response& response) {
        response.set_content(page, "text/html; charset=utf-8");
    });
}

void GameServer::Stop() {
    if (!content->listener.joinable()) return;
    content->http.stop();
    content->listener.join();
}

void GameServer::Rest() {
    content->mutex.lock();
    engine::Log::Guard([this] { content->database.Fold(); });
}

std::string GameServer::Address() const {
    return "http://127.0.0.1:" + std::to_string(content->port) + requestRoot;
}

}  // namespace duskvale::server
