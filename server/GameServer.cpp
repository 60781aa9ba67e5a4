#include "server/GameServer.h"

#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <random>
#include <utility>
#include <variant>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/data/config/RoleVo.h"
#include "game/framework/save/FileUtil.h"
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
const std::string takenOver = "账号已在其他地方登录";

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
        : database(databasePath),
          accounts(database),
          catalogue(std::move(tables), rules),
          disk(databasePath, [this] { Fold(); }) {
        PrepareTables(database, catalogue);
        if (disk.IsOpen()) database.Run("PRAGMA synchronous = NORMAL");  // since `disk` sees to it
    }
    // Answers may still wait for the disk: it goes before the connections that they belong to.
    ~Content() {
        if (http) http->Stop();
    }

    void Fold() {
        const std::lock_guard lock(mutex);
        database.Fold();
    }

    void Answer(const HttpServer::Request& request, const HttpServer::Answer& answer) {
        if (request.path.starts_with(requestRoot)) return AnswerGame(request, answer);
        if (request.path == bundlePath) return answer({200, "application/octet-stream", bundle});
        // The time, for two kinds of readers: a script that sets an object, and an interface's answer.
        const std::int64_t now = engine::Clock::UnixMs();
        if (request.path == "/checktime")
            return answer({200, "text/javascript", "time={\"t\":" + std::to_string(now / 1000) + "};"});
        if (request.path == "/rest/api3.do") {
            const engine::Json time = {{"t", std::to_string(now)}};
            return answer({.body = engine::Json{{"ret", {"SUCCESS"}}, {"data", time}}.dump()});
        }
        const auto page = pages.find(request.path);
        answer(page == pages.end() ? HttpServer::Response{404, "text/plain", "there is no such page"} : page->second);
    }

    void AnswerGame(const HttpServer::Request& request, const HttpServer::Answer& answer) {
        const std::string path = request.path.substr(requestRoot.size());
        const Route* route = FindRoute(request.method, path);
        if (!route) {
            engine::Log::Info("an unknown request: " + path);
            return answer({.body = Refusal("本地服务器尚不支持该请求: " + path)});
        }
        const HttpServer::Response failure{500, "text/plain", "the request failed; the server's log says why"};
        HttpServer::Response response;
        std::string name = request.method + " " + path;
        std::unique_lock lock(mutex);
        try {
            response = Handle(*route, name, request);
        } catch (const BadRequest& error) {
            engine::Log::Info(name + ": refused: " + error.what());
            response.body = Refusal(error.what());
        } catch (const std::exception& error) {
            engine::Log::Error(name + ": failed: " + error.what());
            response = failure;
        }
        const std::int64_t changes = database.Changes();
        lock.unlock();
        disk.WhenKept(changes, [=](bool isKept) { answer(isKept ? response : failure); });
    }

    // For the matches' thread.
    template <class Use>
    auto WithDatabase(Use use) {
        std::unique_lock lock(mutex);
        auto result = use();
        const std::int64_t changes = database.Changes();
        lock.unlock();
        disk.Wait(changes);
        return result;
    }

    // `name` tells in the log what is asked, and by whom.
    HttpServer::Response Handle(const Route& route, std::string& name, const HttpServer::Request& request) {
        const std::int64_t now = engine::Clock::UnixMs();
        if (const int today = DayOf(now); today != ranksDay) {
            BeginEndlessDay(database, catalogue, now);
            ranksDay = today;
        }
        Transaction transaction(database);
        std::optional<Player> player;
        const std::string requestId = request.Header("requestId");
        if (!route.at->Is(HttpEventConfig::NoLogin)) {
            const Accounts::Holder holder = accounts.FindSession(request.Header("clientToken"));
            if (holder.session == Accounts::Session::Unknown) return {.status = 401};
            if (holder.session == Accounts::Session::Superseded) {
                Reply reply;
                reply.Add(Constants::ReceiveEventCode::TokenError, engine::Json::object({{"msg", takenOver}}));
                return {.body = reply.Body()};
            }
            name = "player " + std::to_string(holder.player) + " " + name;
            if (!requestId.empty()) {
                if (const auto answer = accounts.Answer(holder.player, requestId)) {
                    engine::Log::Info(name + ": answered again");
                    return {.body = *answer};
                }
            }
            player.emplace(database, holder.player);
        }
        Call call{database, accounts, catalogue, now, request.body};
        for (const auto& [key, value] : request.query) call.query[key] = value;
        call.player = player ? &*player : nullptr;
        call.matches = matches.get();
        const bool hasNewTasks = player && BeginTasks(call);
        route.answer(call);
        if (hasNewTasks) SendTasks(call);
        const std::string body = call.reply.Body();
        if (player && player->Save()) {
            NoteRanks(database, *player, catalogue);
            // Where nothing has changed, as with a refusal, another try hears how things stand then.
            if (!requestId.empty() && request.method != "GET") accounts.KeepAnswer(player->Id(), requestId, body);
        }
        transaction.Commit();
        engine::Log::Info(name + ": " + call.reply.Summary());
        return {.body = body};
    }

    // Whose login it is, for the connections of live matches, or what has become of it.
    std::variant<int, std::string> WhoIs(const std::string& token) {
        const Accounts::Holder holder = accounts.FindSession(token);
        if (holder.session == Accounts::Session::Valid) return holder.player;
        return holder.session == Accounts::Session::Superseded ? takenOver : "登录已失效，请重新登录";
    }

    // With which role and deck he comes into a match.
    Matches::Admission Enter(int id, const PvpMatchReq& wanted) {
        const Player player(database, id);
        const engine::Json& deck = player.Get(Block::CardSets, wanted.cardSet);
        if (player.Get(Block::Roles, wanted.roleId).is_null() || !catalogue.Has<RoleVo>(wanted.roleId))
            return "角色尚未解锁，请重新选择角色";
        if (deck.is_null()) return "卡组不存在，请重新选择卡组";
        const UserPvpInfo standing = StandingOf(player, database, catalogue, engine::Clock::UnixMs());
        Matches::Entrant entrant{RoleInfo(player, catalogue, wanted.roleId), engine::FromJson<CardSetNode>(deck),
                                 standing.tier, standing.star};
        for (const int card : entrant.deck.cardId) entrant.cardLevels[card] = player.Number(Block::Cards, card);
        return entrant;
    }

    UserPvpInfo Standing(int player) {
        return StandingOf(Player(database, player), database, catalogue, engine::Clock::UnixMs());
    }

    std::array<UserPvpInfo, 2> Finish(const Matches::Outcome& match) {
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
        const auto player = [&](int side) {
            return std::to_string(match.sides[static_cast<std::size_t>(side)].role.userId);
        };
        engine::Log::Info("player " + player(match.winner) + " won a match against " + player(1 - match.winner));
        return standings;
    }

    MatchServer::Players MatchPlayers() {
        return {[this](const std::string& token) { return WithDatabase([&] { return WhoIs(token); }); },
                [this](int player, const PvpMatchReq& wanted) {
                    return WithDatabase([&] { return Enter(player, wanted); });
                },
                [this](const Matches::Entrant& player) { return ComputerFor(catalogue, player); },
                [this](int player) { return WithDatabase([&] { return Standing(player); }); },
                [this](const Matches::Outcome& match) { return WithDatabase([&] { return Finish(match); }); },
                [this] { return bundle; }};
    }

    Matches::Limits MatchLimits() const {
        const MatchRules& rules = catalogue.Rules().matches;
        return {1000 * rules.turnSeconds, 1000 * rules.openingSeconds, catalogue.Rules().settings.pvpRounds,
                1000 * rules.patienceSeconds};
    }

    // Live matches are on the next port after the requests. Without a wanted port both are below those that connections
    // of this machine take, so that a server that starts again is found where it was.
    void Start(int wanted) {
        constexpr int first = 20000, last = 32000;
        std::random_device random;
        for (int tries = 0; !http && tries < 200; ++tries) {
            const int port = wanted > 0 ? wanted : std::uniform_int_distribution(first, last)(random);
            bundle = catalogue.Bundle(port + 1);
            try {
                matches = std::make_unique<MatchServer>(port + 1, MatchPlayers(), MatchLimits());
            } catch (const std::exception& error) {
                if (wanted == 0) continue;
                // The game knows this port already, and can do without matches.
                engine::Log::Warning("no live matches: " + std::string(error.what()));
            }
            try {
                http = std::make_unique<HttpServer>(
                    port, [this](const auto& request, const auto& answer) { Answer(request, answer); },
                    HttpServer::Limits{});
            } catch (const std::exception&) {
                matches.reset();
                if (wanted > 0) break;
            }
        }
        if (!http) throw std::runtime_error("port " + std::to_string(wanted) + " cannot be used");
    }

    // One request at a time: the database has one connection, and one player seldom sends two at once. Nothing that was
    // written or read is told before the disk keeps it, and the others need not wait for that.
    std::mutex mutex;
    Database database;
    Accounts accounts;
    const Catalogue catalogue;
    std::string bundle;
    // What everybody may read, by its path.
    std::map<std::string, HttpServer::Response> pages;
    // Of the endless board.
    int ranksDay = -1;
    std::unique_ptr<HttpServer> http;
    LogOnDisk disk;
    // None when their port is taken.
    std::unique_ptr<MatchServer> matches;
};

GameServer::GameServer(const std::string& databasePath, engine::Json tables, const engine::Json& rules)
    : content(std::make_unique<Content>(databasePath, std::move(tables), rules)) {
    CheckRules(content->catalogue);
}

GameServer::~GameServer() = default;

void GameServer::Start(int port) {
    content->Start(port);
}

void GameServer::ServePictures(const std::string& folder) {
    std::error_code error;
    for (const auto& file : std::filesystem::directory_iterator(folder, error))
        content->pages["/server/pictures/" + file.path().filename().string()] = {
            200, "image/png", FileUtil::ReadFile(file.path().string()).value_or("")};
    if (error) engine::Log::Warning("no pictures in " + folder);
}

void GameServer::ServePolicy(const std::string& file) {
    const std::optional<std::string> text = FileUtil::ReadFile(file);
    if (!text) return engine::Log::Warning("no privacy policy in " + file);
    content->pages["/server/privacyPolicy"] = {200, "text/html; charset=utf-8", Page(*text)};
}

bool GameServer::HasFailed() const {
    return content->disk.HasFailed();
}

std::string GameServer::Address() const {
    return "http://127.0.0.1:" + std::to_string(content->http->Port()) + requestRoot;
}

}  // namespace duskvale::server
