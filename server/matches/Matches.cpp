#include "server/matches/Matches.h"

#include <algorithm>
#include <limits>

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/protocol/Codes.h"
#include "game/protocol/link/Frames.h"
#include "game/rules/match/MatchPlayer.h"
#include "server/Luck.h"

namespace duskvale::server {
namespace {

using engine::Log;
namespace Asked = Constants::SocketSendEvent;
namespace Told = Constants::SocketReceiveEvent;

// Of a turn's ten parts each one that has run out costs one.
constexpr int partsOfTurn = 10, mostLostParts = 7;
// An action that was made in time may still be on its way.
constexpr std::int64_t grace = 1000;
// Nobody ends his turn without end.
constexpr std::size_t mostActions = 500;
// Whoever has three levels more nearly always wins. The tiers say little of that: each week most begin in the lowest.
constexpr int nearLevels = 2;
// So much more health, as runes give it, wins four matches of five, however much both have.
constexpr int nearHealth = 8;
// After so long one of a much higher or lower tier is welcome, too.
constexpr std::int64_t choosy = 4000;
constexpr std::size_t longestDigest = 4000;
// The time that a computer takes for an action, as people do.
constexpr int shortestThought = 1500, longestThought = 4000;

// Not the calendar, which can be set back: a turn would never end.
std::int64_t Now() {
    return engine::Clock::MonotonicMs();
}

// The games are told the end of a turn by the calendar.
std::int64_t ByCalendar(std::int64_t time) {
    return time - Now() + engine::Clock::UnixMs();
}

template <class Record>
std::string Text(const Record& record) {
    return engine::ToJson(record).dump();
}

}  // namespace

void Matches::Arrived(int player) {
    host.send(player, Told::LoginSuc, Text(host.standing(player)));
    if (const auto found = players.find(player); found != players.end()) return SendMatch(player, *found->second);
    const auto result = results.find(player);
    // He may come from a match that has gone with an earlier server.
    if (result == results.end()) {
        host.send(player, Told::GameOvered, "");
    } else if (result->second.isMissed) {
        TellResult(player);
    }
}

void Matches::Left(int player, bool isBroken) {
    // The game asks again when it is back.
    StopSearch(player);
    // So long it may take until a connection is known to be lost.
    constexpr std::int64_t unnoticed = 25000;
    const auto result = results.find(player);
    if (isBroken && result != results.end() && result->second.toldAt + unnoticed > Now())
        result->second.isMissed = true;
}

void Matches::StopSearch(int player) {
    if (const auto search = SearchOf(player); search != searches.end()) searches.erase(search);
}

void Matches::Said(int player, const Frame& frame) {
    const auto read = [&frame] { return engine::Json::parse(frame.text); };
    switch (frame.type) {
        case Asked::Match:
            return Find(player, engine::FromJson<PvpMatchReq>(read()));
        case Asked::CancelMatch:
            StopSearch(player);
            host.send(player, Told::CancelMatchSuc, "");
            return;
        case Asked::Action:
            return Act(player, engine::FromJson<PvpActionVo>(read()));
        default:
            throw std::runtime_error("an unknown message");
    }
}

void Matches::Find(int player, const PvpMatchReq& wanted) {
    if (const auto found = players.find(player); found != players.end()) return SendMatch(player, *found->second);
    const Admission admission = host.enter(player, wanted);
    if (const auto* refusal = std::get_if<std::string>(&admission)) {
        host.send(player, Told::CancelMatchSuc, *refusal);
        return;
    }
    const auto& entrant = std::get<Entrant>(admission);
    host.send(player, Told::Waiting, "");
    results.erase(player);
    const auto earlier = SearchOf(player);
    if (earlier == searches.end()) {
        searches.push_back({entrant, Now()});
    } else {
        earlier->entrant = entrant;
    }
    PairUp();
}

std::vector<Matches::Search>::iterator Matches::SearchOf(int player) {
    return std::find_if(searches.begin(), searches.end(),
                        [player](const Search& search) { return search.Player() == player; });
}

void Matches::PairUp() {
    const std::int64_t now = Now();
    const auto mayMeet = [now](const Search& a, const Search& b) {
        const StartRoleInfo &one = a.entrant.role, &other = b.entrant.role;
        const bool isEven =
            std::abs(one.lv - other.lv) <= nearLevels && std::abs(one.maxHp - other.maxHp) <= nearHealth;
        const bool isNear = std::abs(a.entrant.tier - b.entrant.tier) <= 1;
        return isEven && (isNear || a.since + choosy <= now);
    };
    for (auto first = searches.begin(); first != searches.end();) {
        const auto second =
            std::find_if(first + 1, searches.end(), [&](const Search& other) { return mayMeet(*first, other); });
        const bool isAlone = second == searches.end();
        if (isAlone && first->since + limits.patience > now) {
            ++first;
            continue;
        }
        const Entrant owner = first->entrant, guest = isAlone ? ComputerFor(owner) : second->entrant;
        if (!isAlone) searches.erase(second);
        first = searches.erase(first);
        Begin(owner, guest);
    }
}

Matches::Entrant Matches::ComputerFor(const Entrant& player) {
    Entrant computer = host.computer(player);
    // As on the leaderboards.
    computer.role.userId = -++computers;
    return computer;
}

void Matches::Begin(const Entrant& owner, const Entrant& guest) {
    const auto match = std::make_shared<Match>();
    match->deadline = Now() + limits.opening + limits.turn;
    GameStartResult start;
    start.gameId = ++lastId;
    start.roleInfos = {owner.role, guest.role};
    start.seed = 1 + Luck(std::numeric_limits<int>::max() - 1);
    start.chapter = 1;
    start.mapNo = 1;
    start.gameMode = GameMode::PvP;
    start.timeout = ByCalendar(match->deadline);
    match->sides = {owner, guest};
    match->starts = {start, start};
    for (const std::size_t side : {0, 1}) {
        match->starts[side].cardIds = match->sides[side].deck.cardId;
        match->starts[side].player.cardLevels = match->sides[side].cardLevels;
    }
    match->state = Referee::Play(match->starts[0], owner.role.userId, {});
    match->digests = {match->state.digest};
    if (guest.whims > 0)
        match->computer = std::make_shared<MatchPlayer>(static_cast<std::uint32_t>(start.seed), guest.whims);
    for (const int side : {0, 1}) {
        const int player = match->PlayerAt(side);
        players[player] = match;
        results.erase(player);
        host.send(player, Told::GameStart, Text(match->StartOf(player)));
    }
}

void Matches::ActWithoutMatch(int player, const PvpActionVo& action) {
    const auto result = results.find(player);
    // A match that has gone with an earlier server. The ends of turns don't say that he still plays.
    if (result == results.end()) {
        if (action.type != PvpActionType::Turn_End) host.send(player, Told::GameOvered, "");
        return;
    }
    // Just now these may be the last words of a match whose end he hears in this moment.
    constexpr std::int64_t onTheWay = 3000;
    if (result->second.toldAt + onTheWay < Now()) TellResult(player);
}

void Matches::TellResult(int player) {
    const auto result = results.find(player);
    if (result == results.end()) return;
    result->second.isMissed = !host.send(player, Told::GameOver, result->second.text);
    if (!result->second.isMissed) result->second.toldAt = Now();
}

void Matches::Act(int player, PvpActionVo action) {
    const auto found = players.find(player);
    if (found == players.end()) return ActWithoutMatch(player, action);
    const MatchPtr match = found->second;
    if (action.type == PvpActionType::Game_Over) return End(match, player, MatchEnd::GivenUp);
    if (action.type == PvpActionType::Turn_End) return Compare(player, *match, action);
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

// The end of a turn tells how the player's board stands.
void Matches::Compare(int player, Match& match, const PvpActionVo& end) {
    const auto after = static_cast<std::size_t>(end.after);
    if (end.after < 0 || after >= match.digests.size() || match.digests[after] == end.digest) return;
    if (!std::exchange(match.isDifferenceTold, true))
        Log::Warning("match with seed " + std::to_string(match.starts[0].seed) + ": the board of player " +
                     std::to_string(player) + " is another one after action " + std::to_string(after) +
                     "\nserver: " + match.digests[after] + "\nplayer: " + end.digest.substr(0, longestDigest) +
                     "\nstart: " + Text(match.StartOf(player)) + "\nactions: " + Text(match.actions));
    SendMatch(player, match);
}

// The referee has the match open for the one who acts.
void Matches::Accept(const MatchPtr& match, PvpActionVo action) {
    const int before = match->state.nextPlayer;
    match->state = Referee::Do(action);
    const int next = match->state.nextPlayer;
    if (next != before || action.type == PvpActionType::Player_Time_Out) {
        const int missed = match->timeouts[static_cast<std::size_t>(match->SideOf(next))];
        const int left = partsOfTurn - std::min(missed, mostLostParts);
        match->deadline = Now() + limits.turn * left / partsOfTurn;
    }
    match->computerActsAt = Now() + shortestThought + Luck(longestThought - shortestThought);
    action.ser = static_cast<int>(match->actions.size()) + 1;
    action.timeout = ByCalendar(match->deadline);
    action.nextPlayer = next;
    action.owner = match->state.owner;
    action.guest = match->state.guest;
    action.choices = match->state.choices;
    match->actions.push_back(action);
    match->digests.push_back(match->state.digest);
    SendBoth(*match, Told::Action, Text(action));
    if (match->state.loser != 0) return End(match, match->state.loser, MatchEnd::Fall);
    if (next != 0 && match->state.rounds < limits.rounds && match->actions.size() < mostActions) return;
    const auto health = [](const PlayerStateVo& role) { return std::pair(role.nowHp, role.armor); };
    End(match, match->PlayerAt(health(match->state.owner) < health(match->state.guest) ? 0 : 1), MatchEnd::LastRound);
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
    const std::int64_t now = Now();
    PairUp();
    std::set<MatchPtr> late, thought;
    for (const auto& [player, match] : players) {
        if (match->deadline + grace < now)
            late.insert(match);
        else if (match->computer && match->state.nextPlayer == match->PlayerAt(1) && match->computerActsAt <= now)
            thought.insert(match);
    }
    // A match that fails must not hold up the others.
    for (const MatchPtr& match : late) Log::Guard([&] { TimeOut(match); });
    for (const MatchPtr& match : thought) Log::Guard([&] { LetComputerAct(match); });
}

std::set<int> Matches::Awaited() const {
    std::set<int> awaited;
    for (const auto& [player, match] : players) awaited.insert(player);
    for (const auto& [player, result] : results)
        if (result.toldAt == 0) awaited.insert(player);
    return awaited;
}

void Matches::End(const MatchPtr& match, int loser, MatchEnd why) {
    for (const int side : {0, 1}) players.erase(match->PlayerAt(side));
    Outcome outcome{match->sides, 1 - match->SideOf(loser), {}, {}};
    for (const int side : {0, 1})
        outcome.records[static_cast<std::size_t>(side)] = RecordOf(match->PlayerAt(side), *match);
    for (const PvpActionVo& action : match->actions) {
        if (action.type == PvpActionType::Player_Use_Card)
            outcome.used[static_cast<std::size_t>(match->SideOf(action.actionPlayer))].push_back(action.card);
    }
    std::array<UserPvpInfo, 2> standings;
    try {
        standings = host.finish(outcome);
    } catch (const std::exception& error) {
        // As on a full disk. Nobody must wait for a result that will not come.
        Log::Error("a match was not counted: " + std::string(error.what()));
        return SendBoth(*match, Told::GameOvered, "");
    }
    for (const int side : {0, 1}) {
        const int player = match->PlayerAt(side);
        if (player < 0) continue;
        const UserPvpGameResult result{standings[static_cast<std::size_t>(side)], player != loser,
                                       std::min(match->state.rounds + 1, limits.rounds), why};
        results[player].text = Text(result);
        TellResult(player);
    }
}

PvpNetReconnectVo Matches::RecordOf(int player, const Match& match) {
    PvpNetReconnectVo record;
    record.startResult = match.StartOf(player);
    record.actions = match.actions;
    // The calendar may be another one by now.
    record.startResult.timeout = ByCalendar(match.deadline);
    if (!record.actions.empty()) record.actions.back().timeout = record.startResult.timeout;
    return record;
}

void Matches::SendMatch(int player, const Match& match) {
    host.send(player, Told::GameHistory, Text(RecordOf(player, match)));
}

void Matches::SendBoth(const Match& match, std::int16_t type, const std::string& text) {
    for (const int side : {0, 1}) host.send(match.PlayerAt(side), type, text);
}

}  // namespace duskvale::server
