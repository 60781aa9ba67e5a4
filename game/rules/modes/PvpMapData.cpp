#include "game/rules/modes/PvpMapData.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/TimeUtil.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/rules/border/Picture.h"
#include "game/rules/border/PvpLink.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/match/PvpMessages.h"
#include "game/rules/modes/ModeCardGenerators.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/RunLog.h"

namespace duskvale {
namespace {

PvpLink* used = nullptr;

}  // namespace

PvpLink& PvpLink::Now() {
    static PvpLink none;
    return used ? *used : none;
}

void PvpLink::Use(PvpLink* link) {
    used = link;
}

static const ResetWithPlayer reset(used);

void PvpMapData::StartPvpGame(const GameStartResult& startInfo) {
    SetActive();
    PvpMapData& run = *Instance();
    run.lastAction = 0;
    run.isTurnEnded = false;
    PvpLink::Now().StarNewGame();
    run.cardGenerator = std::make_shared<PvpCardGenerator>(startInfo.mapNo);
    run.SetTurnTimeout(startInfo.timeout);
    run.NewGame(startInfo);
}

void PvpMapData::SetTurnTimeout(long long deadline) {
    turnTimeout = deadline - TimeUtil::GetNowTime() + engine::Clock::MonotonicMs();
    RunLog("服务器时间_", GetTimeout() / 1000);
    EM::Send(PvpTimeChanged{true});
}

int PvpMapData::GetTimeout() const {
    return static_cast<int>(std::clamp(turnTimeout - engine::Clock::MonotonicMs(), 0LL, 1LL << 30));
}

bool PvpMapData::HasRoundsLeft() const {
    const auto& settings = DuskvaleGameConfig::Now;
    return !settings || stepCount < settings->pvpRounds;
}

CountDown PvpMapData::MoveEnd(const RolePtr& roleCard, bool isTimeout) {
    if (roleCard == RoleCard::Me && !isTimeout) EM::Send(PvpTimeChanged{false});
    return BaseMapData::MoveEnd(roleCard, isTimeout);
}

CountDown PvpMapData::SendTurnEnd() {
    isTurnEnded = !isFastMode;
    return {};
}

void PvpMapData::AtRest() {
    if (std::exchange(isTurnEnded, false)) PvpLink::Now().SendTurnEnd();
}

bool PvpMapData::CheckDead(const RolePtr& roleCard) {
    if (!roleCard->IsOutOfHp()) return false;
    if (roleCard == RoleCard::Me && gameStatus != GameStatus::Die) {
        gameStatus = GameStatus::Die;
        PvpLink::Now().SendGameOver();
        RunLog("判断游戏是否结束");
    }
    return true;
}

CountDown PvpMapData::CheckGameOver() {
    CheckDead(RoleCard::Me);
    AddCards();
    return {};
}

bool PvpMapData::CheckIsEnemy(const CardPtr& card1, const CardPtr& card2) const {
    const bool areRoles = card1 && card2 && card1 != card2 && card1->IsRole() && card2->IsRole();
    return areRoles || BaseMapData::CheckIsEnemy(card1, card2);
}

CountDown PvpMapData::EndTurn(const RolePtr& role) {
    return MoveEnd(role, true).End([this] {
        RunLog("跳过回合完成，下一回合开始");
        Show().RefreshTagTurn();
        if (gameStatus == GameStatus::Normal) TryTurnStart();
    });
}

void PvpMapData::Tell(const PlayerAction& action, Cell at) {
    PvpLink::Now().SendOperation(ToMessage(action, at));
}

void PvpMapData::GameOver(bool isWon) {
    gameStatus = isWon ? GameStatus::Suc : GameStatus::Die;
    RunLog("游戏结束:", isWon ? "Suc" : "Die");
    EM::Send(RunOver{});
}

}  // namespace duskvale
