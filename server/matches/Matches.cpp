#include "server/matches/Matches.h"

#include <algorithm>
#include <limits>
#include <set>

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/protocol/Codes.h"
#include "game/protocol/link/Frames.h"
#include "server/Luck.h"

namespace duskvale::server {
namespace {

using engine::Log;
namespace Asked = Constants::SocketSendEvent;
namespace Told = Constants::SocketReceiveEvent;

constexpr std::int64_t turn = 30000, lostByTimeout = 3000, shortestTurn = 9000;
// Both see each other before the first turn.
constexpr std::int64_t opening = 5000;
// An action that was made in time may still be on its way.
constexpr std::int64_t grace = 1000;
// Two careful players might never end.
constexpr std::size_t mostActions = 2000;

template <class Record>
std::string Text(const Record& record) {
    return engine::ToJson(record).dump();
}

}  // namespace

void Matches::Arrived(int player) {
    host.send(player, Told::LoginSuc, Text(host.standing(player)));
    if (const auto found = players.find(player); found != players.end()) SendMatch(player, *found->second);
}

void Matches::Left(int player) {
    // The game asks again when it is back.
    if (searching && searching->first == player) searching.reset();
}

void Matches::Said(int player, const Frame& frame) {
    const auto read = [&frame] { return engine::Json::parse(frame.text); };
    switch (frame.type) {
        case Asked::Match:
            return Search(player, engine::FromJson<PvpMatchReq>(read()));
        case Asked::CancelMatch:
            Left(player);
            return host.send(player, Told::CancelMatchSuc, "");
        case Asked::Action:
            return Act(player, engine::FromJson<PvpActionVo>(read()));
        default:
            throw std::runtime_error("an unknown message");
    }
}

void Matches::Search(int player, const PvpMatchReq& wanted) {
    if (players.contains(player)) return SendMatch(player, *players[player]);
    const std::optional<Entrant> entrant = host.enter(player, wanted);
    if (!entrant) return host.send(player, Told::CancelMatchSuc, "");
    host.send(player, Told::Waiting, "");
    if (!searching || searching->first == player) {
        searching.emplace(player, *entrant);
        return;
    }
    const auto [other, owner] = *std::exchange(searching, std::nullopt);
    Begin(other, owner, player, *entrant);
}

void Matches::Begin(int first, const Entrant& owner, int second, const Entrant& guest) {
    const auto match = std::make_shared<Match>();
    match->deadline = engine::Clock::UnixMs() + opening + turn;
    GameStartResult start;
    start.gameId = ++lastId;
    start.roleInfos = {owner.role, guest.role};
    start.seed = 1 + Luck(std::numeric_limits<int>::max() - 1);
    start.mapNo = 1;
    start.gameMode = GameMode::PvP;
    start.timeout = match->deadline;
    match->starts = {start, start};
    match->starts[0].cardIds = owner.deck;
    match->starts[1].cardIds = guest.deck;
    match->state = Referee::Play(match->starts[0], first, {});
    players[first] = players[second] = match;
    for (const int player : {first, second}) host.send(player, Told::GameStart, Text(match->StartOf(player)));
}

void Matches::Act(int player, PvpActionVo action) {
    const auto found = players.find(player);
    // The last words of a match that has just ended.
    if (found == players.end()) return;
    const MatchPtr match = found->second;
    if (action.type == PvpActionType::Game_Over) return End(match, player);
    if (action.type == PvpActionType::Turn_End) return;
    // The clock was faster, and the game hears of it by now.
    if (action.ser != static_cast<int>(match->actions.size()) + 1) return Log::Info("an action came too late");
    Referee::Play(match->StartOf(player), player, match->actions);
    const std::string refusal = Referee::Refusal(action);
    if (refusal.empty()) return Accept(match, std::move(action));
    Log::Warning("match with seed " + std::to_string(match->starts[0].seed) + ", action " + std::to_string(action.ser) +
                 " refused: " + refusal);
    // His board may be another one: the server's holds.
    SendMatch(player, *match);
}

// The referee has the match open for the one who acts.
void Matches::Accept(const MatchPtr& match, PvpActionVo action) {
    const int before = match->state.nextPlayer;
    match->state = Referee::Do(action);
    const int next = match->state.nextPlayer;
    if (next != before || action.type == PvpActionType::Player_Time_Out) {
        const int missed = match->timeouts[static_cast<std::size_t>(match->SideOf(next))];
        match->deadline = engine::Clock::UnixMs() + std::max(turn - missed * lostByTimeout, shortestTurn);
    }
    action.ser = static_cast<int>(match->actions.size()) + 1;
    action.timeout = match->deadline;
    action.nextPlayer = next;
    action.owner = match->state.owner;
    action.guest = match->state.guest;
    match->actions.push_back(action);
    SendBoth(*match, Told::Action, Text(action));
    if (match->state.loser != 0) return End(match, match->state.loser);
    if (next != 0 && match->actions.size() < mostActions) return;
    // Nobody can go on: the healthier one has won.
    End(match, match->PlayerAt(match->state.owner.nowHp < match->state.guest.nowHp ? 0 : 1));
}

void Matches::TimeOut(const MatchPtr& match) {
    PvpActionVo action;
    action.type = PvpActionType::Player_Time_Out;
    action.actionPlayer = match->state.nextPlayer;
    action.step = match->state.step;
    ++match->timeouts[static_cast<std::size_t>(match->SideOf(action.actionPlayer))];
    Referee::Play(match->StartOf(action.actionPlayer), action.actionPlayer, match->actions);
    Accept(match, std::move(action));
}

void Matches::Tick() {
    const std::int64_t now = engine::Clock::UnixMs();
    std::set<MatchPtr> late;
    for (const auto& [player, match] : players)
        if (match->deadline + grace < now) late.insert(match);
    for (const MatchPtr& match : late) TimeOut(match);
}

void Matches::End(const MatchPtr& match, int loser) {
    const int rounds = static_cast<int>(match->actions.size()) / 2;
    for (const int side : {0, 1}) players.erase(match->PlayerAt(side));
    for (const int side : {0, 1}) {
        const int player = match->PlayerAt(side);
        const bool isWon = player != loser;
        host.send(player, Told::GameOver, Text(UserPvpGameResult{host.finish(player, isWon), isWon, rounds}));
    }
}

void Matches::SendMatch(int player, const Match& match) {
    PvpNetReconnectVo resumed;
    resumed.startResult = match.StartOf(player);
    resumed.startResult.timeout = match.deadline;
    resumed.actions = match.actions;
    host.send(player, Told::GameHistory, Text(resumed));
}

void Matches::SendBoth(const Match& match, std::int16_t type, const std::string& text) {
    for (const int side : {0, 1}) host.send(match.PlayerAt(side), type, text);
}

}  // namespace duskvale::server
