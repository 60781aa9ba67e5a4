#include "game/ui/pvp/PvpDataCenter.h"

#include <utility>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/scene/Object.h"
#include "game/board/SceneCardManager.h"
#include "game/board/SceneMap.h"
#include "game/data/stores/PlayerOfRun.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/framework/window/UIM.h"
#include "game/net/pvp/PvpEvents.h"
#include "game/net/pvp/PvpManagement.h"
#include "game/net/pvp/SocketLogic.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/match/PvpMessages.h"
#include "game/rules/modes/PvpMapData.h"
#include "game/rules/run/GameLogic.h"
#include "game/rules/run/TurnFlow.h"
#include "game/ui/run/GameWindow.h"

namespace duskvale {
namespace {

using engine::Log;

PerPlayer<PvpDataCenter> relay;

PvpMapData& Match() {
    return *PvpMapData::Instance();
}

bool IsRunning() {
    return BaseMapData::InMatch() && SceneMap::IsRun() && !PvpLink::Now().IsPlayback();
}

}  // namespace

void PvpDataCenter::Init() {
    EM::Add<PvpMatchFound>({}, [] { relay->early.emplace(); });
    EM::Add<PvpActionCame>({}, [](const PvpActionCame& came) { relay->OnServerOperation(came.action); });
    EM::Add<PvpMatchResumed>({}, [](const PvpMatchResumed& resumed) { relay->Resume(resumed.match); });
    EM::Add<PvpMatchOver>({}, [](const PvpMatchOver& over) {
        if (over.result) relay->OnResult(over.result->win);
    });
}

// ---- The start -----------------------------------------------------------------------------------------------------

void PvpDataCenter::OnServerGameStart(const GameStartResult& start, const std::vector<PvpActionVo>& actions,
                                      engine::Object* own, engine::Object* opponent) {
    UIM::Close<GameWindow>();
    PvpLink::Use(&*relay);
    GameLogic::StartNewGame(WithPlayer(start));
    SceneMap::GameStart();
    GameWindow::SetOpenData(own, opponent);
    const auto early = std::exchange(relay->early, std::nullopt);
    if (actions.empty()) {
        UIM::Switch<GameWindow>(WindowCloseMovie::Fade, WindowOpenMovie::None);
        for (const PvpActionVo& action : early.value_or(std::vector<PvpActionVo>())) relay->OnServerOperation(action);
        return;
    }
    // In a program that has just been started the window opens only when its pictures are there.
    relay->early = actions;
    UIM::Switch<GameWindow>(WindowCloseMovie::None, WindowOpenMovie::None, [](GameWindow&) { relay->CatchUp(); });
}

void PvpDataCenter::Resume(const PvpNetReconnectVo& match) {
    const bool isOnItsWay = IsRunning() && !UIM::IsShow<GameWindow>();
    if (!isOnItsWay) return OnServerGameStart(match.startResult, match.actions);
    // A window whose pictures are still being loaded would open twice.
    early = match.actions;
    ResumeWhenOpen(match.startResult);
}

void PvpDataCenter::ResumeWhenOpen(const GameStartResult& start) {
    constexpr int ms = 50;
    FM::Delay(ms, {Session::RunLife(), [this, start] {
                       // It may have caught up by itself.
                       if (!early) return;
                       if (!UIM::IsShow<GameWindow>()) return ResumeWhenOpen(start);
                       const std::vector<PvpActionVo> actions = *early;
                       OnServerGameStart(start, actions);
                   }});
}

void PvpDataCenter::CatchUp() {
    const auto actions = std::exchange(early, std::nullopt).value_or(std::vector<PvpActionVo>());
    if (actions.empty()) return;
    const CatchingUp fast;
    SceneMap::FastActions(actions);
    msgSerial = actions.back().ser;
    // The turn goes on that was running.
    Match().SetTurnTimeout(actions.back().timeout);
}

void PvpDataCenter::StarNewGame() {
    SendList.clear();
    msgSerial = 0;
    isOver = false;
}

// ---- What the player does ------------------------------------------------------------------------------------------

void PvpDataCenter::SendOperation(const PvpActionVo& done) {
    // What waits to be played is the end of the turn in which this was done, so that it no longer counts.
    if (BaseMapData::isFastMode || SceneMap::ActionCount() > 0) return;
    PvpActionVo action = done;
    action.ser = Match().lastAction = ++msgSerial;
    action.actionPlayer = RoleCard::Me->userId;
    SendList[action.ser] = action;
    Send(action);
}

void PvpDataCenter::SendTurnEnd() {
    // The same: this board is about to be set back.
    if (SceneMap::ActionCount() > 0) return;
    PvpActionVo end;
    end.ser = -1;
    end.type = PvpActionType::Turn_End;
    end.actionPlayer = RoleCard::Me->userId;
    end.after = Match().lastAction;
    end.digest = MatchDigest();
    Send(end);
}

void PvpDataCenter::SendGameOver() {
    // The server has seen the last blow before it was shown here.
    if (!isOver) PvpManagement::SendGameOver();
}

void PvpDataCenter::Send(PvpActionVo action) {
    const RoleCard &first = *Match().roleInfoList.at(0), &second = *Match().roleInfoList.at(1);
    action.step = Match().GetStep() + (action.type == PvpActionType::Player_Attack ? 1 : 0);
    action.owner = StateOf(first);
    action.guest = StateOf(second);
    if (action.type == PvpActionType::Turn_End) action.nextPlayer = first.userId;
    if (action.type == PvpActionType::Player_Move)
        action.nextPlayer = first.userId == action.actionPlayer ? second.userId : first.userId;
    SocketSendLogic::SendPvpAction(action);
}

// ---- What the server says ------------------------------------------------------------------------------------------

void PvpDataCenter::OnServerOperation(const PvpActionVo& action) {
    if (early) return early->push_back(action);
    if (!IsRunning()) return;
    if (IsEcho(action)) return TakeDeadline(action);
    // The server has put another action in the place of this one: those after it don't count either.
    if (SendList.contains(action.ser))
        for (int later = action.ser + 1; SendList.erase(later) > 0;) ++later;
    DoServerOperation(action);
}

bool PvpDataCenter::IsEcho(const PvpActionVo& action) const {
    const auto sent = SendList.find(action.ser);
    return sent != SendList.end() && sent->second.actionPlayer == action.actionPlayer &&
           sent->second.type == action.type;
}

void PvpDataCenter::TakeDeadline(const PvpActionVo& echo) {
    if (echo.type != PvpActionType::Player_Move) return;
    // By then the board shows that it is the other one's turn, unless he has already made it.
    constexpr int delay = 2000;
    FM::Delay(delay, {Session::RunLife(), [this, echo] {
                          if (msgSerial == echo.ser) Match().SetTurnTimeout(echo.timeout);
                      }});
}

void PvpDataCenter::DoServerOperation(const PvpActionVo& action) {
    msgSerial = action.ser;
    if (!Match().RoleOf(action.actionPlayer)) return Log::Error("没有找到玩家:" + std::to_string(action.actionPlayer));
    const bool isLate = action.type == PvpActionType::Player_Time_Out && action.actionPlayer == RoleCard::Me->userId;
    // First, so that what is cancelled now is not told any more.
    EM::Send(PvpActionData{action});
    if (!isLate) return;
    TurnFlow::Withdraw();
    SceneMap::Cards()->select().CancelSelect();
}

void PvpDataCenter::OnResult(bool isWon) {
    // After a lost link the server tells it again.
    if (std::exchange(isOver, true) || !IsRunning()) return;
    SceneMap::Cards()->select().CancelSelect();
    const auto now = engine::Clock::MonotonicMs();
    WaitForEnd(isWon, now, now);
}

// The last blow is seen first, with the numbers that rise from it.
void PvpDataCenter::WaitForEnd(bool isWon, std::int64_t since, std::int64_t restSince) {
    constexpr int rest = 900, longest = 6000;
    const auto now = engine::Clock::MonotonicMs();
    const bool isStill = SceneMap::ActionCount() == 0 && !Board().MoviePlaying() && !SceneMap::Cards()->IsMoving();
    if (!isStill) restSince = now;
    if (now - restSince > rest || now - since > longest) return Match().GameOver(isWon);
    FM::Nextframe({Session::RunLife(), [this, isWon, since, restSince] { WaitForEnd(isWon, since, restSince); }});
}

}  // namespace duskvale
