#include "server/matches/Matches.h"

#include <algorithm>
#include <limits>
#include <set>

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/protocol/Codes.h"
#include "game/protocol/link/Frames.h"
#include "game/rules/run/MatchPlayer.h"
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
// Careful players might never end: after so many turns the healthier one has won.
constexpr int mostTurns = 50;
// Nobody ends his turn without end.
constexpr std::size_t mostActions = 500;
// After so long without another player a computer comes.
constexpr std::int64_t patience = 10000;
// The time that a computer takes for an action, as people do.
constexpr int shortestThought = 1500, longestThought = 4000;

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
    if (searching && searching->player == player) searching.reset();
}

void Matches::Said(int player, const Frame& frame) {
    const auto read = [&frame] { return engine::Json::parse(frame.text); };
    switch (frame.type) {
        case Asked::Match:
            return Find(player, engine::FromJson<PvpMatchReq>(read()));
        case Asked::CancelMatch:
            Left(player);
            return host.send(player, Told::CancelMatchSuc, "");
        case Asked::Action:
            return Act(player, engine::FromJson<PvpActionVo>(read()));
        default:
            throw std::runtime_error("an unknown message");
    }
}

void Matches::Find(int player, const PvpMatchReq& wanted) {
    if (players.contains(player)) return SendMatch(player, *players[player]);
    const std::optional<Entrant> entrant = host.enter(player, wanted);
    if (!entrant) return host.send(player, Told::CancelMatchSuc, "");
    host.send(player, Told::Waiting, "");
    if (!searching || searching->player == player) {
        // Who asks again after a lost connection has waited already.
        const std::int64_t since = searching ? searching->since : engine::Clock::UnixMs();
        searching = {player, *entrant, since};
        return;
    }
    const Search other = *std::exchange(searching, std::nullopt);
    Begin(other.player, other.entrant, player, *entrant);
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
    if (guest.whims > 0) match->computer = std::make_shared<MatchPlayer>(start.seed, guest.whims);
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
        ++match->turns;
    }
    match->computerActsAt = engine::Clock::UnixMs() + shortestThought + Luck(longestThought - shortestThought);
    action.ser = static_cast<int>(match->actions.size()) + 1;
    action.timeout = match->deadline;
    action.nextPlayer = next;
    action.owner = match->state.owner;
    action.guest = match->state.guest;
    match->actions.push_back(action);
    SendBoth(*match, Told::Action, Text(action));
    if (match->state.loser != 0) return End(match, match->state.loser);
    if (next != 0 && match->turns < mostTurns && match->actions.size() < mostActions) return;
    const auto health = [](const PlayerStateVo& role) { return std::pair(role.nowHp, role.armor); };
    End(match, match->PlayerAt(health(match->state.owner) < health(match->state.guest) ? 0 : 1));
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

void Matches::LetComputerAct(const MatchPtr& match) {
    const int player = match->PlayerAt(1);
    const auto action = match->computer->Act(match->starts[1], player, match->actions);
    if (!action) return TimeOut(match);
    // One that is refused must not be tried again and again.
    match->computerActsAt = match->deadline;
    PvpActionVo numbered = *action;
    numbered.ser = static_cast<int>(match->actions.size()) + 1;
    Act(player, std::move(numbered));
}

void Matches::Tick() {
    const std::int64_t now = engine::Clock::UnixMs();
    if (searching && searching->since + patience <= now) {
        const Search search = *std::exchange(searching, std::nullopt);
        Entrant computer = host.computer(search.player);
        // As on the leaderboards.
        computer.role.userId = -++computers;
        Begin(search.player, search.entrant, computer.role.userId, computer);
    }
    std::set<MatchPtr> late, thought;
    for (const auto& [player, match] : players) {
        if (match->deadline + grace < now)
            late.insert(match);
        else if (match->computer && match->state.nextPlayer == match->PlayerAt(1) && match->computerActsAt <= now)
            thought.insert(match);
    }
    for (const MatchPtr& match : late) TimeOut(match);
    for (const MatchPtr& match : thought) LetComputerAct(match);
}

void Matches::End(const MatchPtr& match, int loser) {
    const int rounds = match->turns / 2 + 1;
    for (const int side : {0, 1}) players.erase(match->PlayerAt(side));
    for (const int side : {0, 1}) {
        const int player = match->PlayerAt(side);
        if (player < 0) continue;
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
