#include "game/rules/run/TurnFlow.h"

#include <algorithm>
#include <optional>

#include "engine/base/Log.h"
#include "game/framework/base/EM.h"
#include "game/rules/cards/BaseData.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/run/AutoModeHandler.h"
#include "game/rules/run/Board.h"
#include "game/rules/run/GameLogic.h"
#include "game/rules/run/KillRewards.h"
#include "game/rules/run/Picture.h"
#include "game/rules/run/PvpMapData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunEvents.h"

namespace duskvale {
namespace {

// The last operation that automatic play has not answered yet.
std::optional<OperatorData> operatorData;

BaseMapData& Run() {
    return *BaseMapData::Instance;
}

CountDown Settled() {
    return Run().Settled();
}

void AutoPlay() {
    if (!operatorData || Run().gameStatus != GameStatus::Normal) return;
    if (AutoModeHandler* handler = AutoModeHandler::NowHandler()) {
        operatorData.reset();
        handler->AutoOperate(RoleCard::Me);
    }
}

void OnOperateComplete(const OperatorData& operation) {
    operatorData = operation;
    if (!BaseMapData::Instance) return;
    Run().OperateComplete();
}

void PlayMoveSound() {
    static const std::vector<std::string> sounds = {"cardMove1", "cardMove2", "cardMove3"};
    Show().PlaySound(RandomTools::RandomOne(sounds));
}

void EndMove(MovieHold& hold) {
    hold.Release();
    Show().RefreshTagTurn();
    if (Run().gameStatus == GameStatus::Normal) Run().TryTurnStart();
}

// Eats the card and goes through the turn. Ends when the next turn can start.
CountDown Resolve(const RolePtr& role, const CardPtr& target, Cell from, MoveDir dir) {
    GameLogic::Eat eat = GameLogic::DoCardEat(role, target, from);
    eat.cd = eat.cd.End(Settled);
    const auto refill = [from, dir] { return Run().PlayerMoveEndAddCards(from, dir); };
    if (!Run().CheckDead(role)) {
        return eat.cd
            .End([isEaten = eat.suc, role, target] {
                if (isEaten) target->Destroy(role);
            })
            .End(refill)
            .End([=] { return Run().MoveEnd(role, false); });
    }
    // Who falls in a chapter may be revived, and then stands where he came from.
    if (BaseMapData::InChapter()) {
        Run().MoveBackWhenDie(role, target);
        Board().RefreshRole(Board().GetRoleCardView(role));
        Board().Show(Board().GetCellView(target->Pos()));
        return eat.cd;
    }
    return eat.cd.End([=] { return target->Destroy(role); }).End(refill);
}

}  // namespace

bool TurnFlow::isMove = false;
bool TurnFlow::isHandCard = false;

void TurnFlow::Init() {
    EM::Add<OperatorData>({}, OnOperateComplete);
    EM::Add<RunRecovered>({}, [] {
        // A mad role that has been set back is to move again.
        operatorData = OperatorData{RoleCard::Me, OperatorType::TurnStart};
        Board().RefreshRole();
        Board().Refresh(CardDisplayType::None, CardDisplayType::None, 0, true);
    });
    EM::Add<HandsReplaced>({}, [] { Board().RefreshHand(); });
    EM::Add<HandCardChangeData>({}, [] { Board().RefreshHand(); });
    EM::Add<RolesReplaced>({}, [] { Board().ResetRolesView(); });
    KillRewards::Init();
}

void TurnFlow::Open() {
    BaseMapData::isGaming = true;
    operatorData.reset();
    Board().Clear();
    Run().GameStart();
    GameLogic::SetGameFilter();
    Board().ResetRolesView();
    Board().RefreshHand();
}

void TurnFlow::Close() {
    Board().Clear();
    BaseMapData::isGaming = false;
    operatorData.reset();
    isMove = isHandCard = false;
}

void TurnFlow::MoveComplete(const RolePtr& role, MoveDir dir) {
    const Cell from = role->Pos();
    const CardPtr target = Run().PlayerMove(role, dir);
    const ViewPtr roleView = Board().GetRoleCardView(role);
    if (roleView) Board().RefreshRole(roleView);
    if (!target) return;

    isMove = true;
    if (role == RoleCard::Me) PvpMapData::lastMovePos = target->Pos();
    PlayMoveSound();
    Board().Hide(Board().GetCellView(target->Pos()));

    MovieHold hold = Board().HoldMovie();
    CountDown turn;
    try {
        turn = Resolve(role, target, from, dir);
    } catch (...) {
        // The rest of the turn goes on, or the run would never take another move.
        engine::Log::Caught("卡片处理出现异常");
        turn = Run().MoveEnd(role, false);
    }
    turn.End([hold]() mutable { EndMove(hold); });
}

bool TurnFlow::Aim(const RolePtr& role, MoveDir dir) {
    if (!role->NowWeapon) return false;
    role->NowWeapon->SetAttackDir(dir);
    return !role->NowWeapon->targets.empty();
}

CountDown TurnFlow::AttackComplete(const RolePtr& role) {
    const WeaponPtr weapon = role->NowWeapon;
    if (!weapon || weapon->targets.empty()) return {};
    if (Run().GameMode == GameMode::PvP) PvpMapData::Instance()->RoleAttackOver(role, weapon->targets.front()->c);
    MovieHold hold = Board().HoldMovie();
    return weapon->Attack().End(Settled).End([role, hold]() mutable {
        hold.Release();
        EM::Send(OperatorData{role, OperatorType::Attack});
        EM::Send(AttackCompleted{});
    });
}

CountDown TurnFlow::UseHandCard(const RolePtr& role, const NormalCardPtr& card) {
    const auto& hand = role->handCards;
    if (role == RoleCard::Me && std::find(hand.begin(), hand.end(), card) == hand.end()) return {};
    isHandCard = true;
    MovieHold hold = Board().HoldMovie();
    Run().UseHandCard(role, card);
    return GameLogic::DoHandCardEffect(card, role).End(Settled).End([role, card, hold]() mutable {
        hold.Release();
        EM::Send(OperatorData{role, OperatorType::UseHandCard});
        if (!isHandCard) {
            Run().RecoverStep(1);
        } else if (Run().GameMode == GameMode::PvP) {
            PvpMapData::Instance()->UseHandCardOver(role, card);
        }
    });
}

void TurnFlow::Idle() {
    if (!BaseMapData::Instance || Board().MoviePlaying()) return;
    if (Board().IsUpToDate()) {
        AutoPlay();
    } else if (!BaseMapData::InChapter() || Run().gameStatus == GameStatus::Normal) {
        // Between two levels of a chapter the board stays as it is.
        constexpr int betweenCards = 50;
        Board().Refresh(betweenCards);
    }
}

bool TurnFlow::CanOperate() {
    return BaseMapData::Instance && !Board().MoviePlaying() && Board().IsUpToDate() && RoleCard::Me &&
           RoleCard::Me->gameState == RoleGameState::Playing && Run().gameStatus == GameStatus::Normal &&
           !AutoModeHandler::NowHandler();
}

}  // namespace duskvale
