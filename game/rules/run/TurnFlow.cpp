#include "game/rules/run/TurnFlow.h"

#include <deque>
#include <optional>
#include <utility>

#include "engine/base/Log.h"
#include "game/framework/base/Callback.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/border/PvpLink.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/BaseData.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/items/BaseFood.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/modes/PvpMapData.h"
#include "game/rules/run/AutoModeHandler.h"
#include "game/rules/run/GameLogic.h"
#include "game/rules/run/KillRewards.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/Sight.h"

namespace duskvale {
namespace {

// The last operation that automatic play has not answered yet.
std::optional<OperatorData> operatorData;
// What is still to be played again.
std::deque<PlayerAction> replay;
// The move that is being made is still to be told to the other side of a match.
bool isUntold = false;
const ResetWithRun reset(operatorData, replay, isUntold);
PerRun<Lifetime> standing;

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

// Once it is known what was chosen on the way.
void TellMove(Cell at) {
    if (std::exchange(isUntold, false)) Run().Tell(Run().actions.All().back(), at);
}

CountDown MoveEnd(const RolePtr& role, Cell at) {
    TellMove(at);
    return Run().MoveEnd(role, false);
}

// Eats the card and goes through the turn. Ends when the next turn can start.
CountDown Resolve(const RolePtr& role, const CardPtr& target, Cell from, MoveDir dir) {
    const Cell at = target->Pos();
    GameLogic::Eat eat = GameLogic::DoCardEat(role, target, from);
    eat.cd = eat.cd.End(Settled);
    const auto refill = [from, dir] { return Run().PlayerMoveEndAddCards(from, dir); };
    // A match ends with the player's fall: the other side and the record want to see it.
    if (role->IsOutOfHp() && BaseMapData::InMatch()) TellMove(at);
    if (!Run().CheckDead(role)) {
        return eat.cd
            .End([isEaten = eat.suc, role, target] {
                if (isEaten) target->Destroy(role);
            })
            .End(refill)
            .End([=] { return MoveEnd(role, at); });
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

CountDown Move(const RolePtr& role, const PlayerAction& action, By by) {
    const MoveDir dir = action.dir;
    const Cell from = role->Pos();
    const CardPtr target = Run().PlayerMove(role, dir);
    const ViewPtr roleView = Board().GetRoleCardView(role);
    if (roleView) Board().RefreshRole(roleView);
    if (!target) return {};

    if (AutoModeHandler::NowHandler()) Run().Seal(BaseMapData::Undo::Madness);
    Run().actions.Begin(action, by);
    isUntold = by == By::Player;
    PlayMoveSound();
    const Cell at = target->Pos();
    Board().Hide(Board().GetCellView(at));

    MovieHold hold = Board().HoldMovie();
    CountDown turn;
    try {
        turn = Resolve(role, target, from, dir);
    } catch (...) {
        // The rest of the turn goes on, or the run would never take another move.
        engine::Log::Caught("卡片处理出现异常");
        turn = MoveEnd(role, at);
    }
    return turn.End([hold]() mutable { EndMove(hold); });
}

CountDown Attack(const RolePtr& role, const PlayerAction& action, By by) {
    if (!TurnFlow::Aim(role, action.dir)) return {};
    const WeaponPtr weapon = role->NowWeapon;
    Run().actions.Begin(action, by);
    if (by == By::Player) Run().Tell(action, weapon->targets.front()->c->Pos());
    MovieHold hold = Board().HoldMovie();
    return weapon->Attack().End(Settled).End([role, hold]() mutable {
        hold.Release();
        EM::Send(OperatorData{role, OperatorType::Attack});
        EM::Send(AttackCompleted{});
    });
}

NormalCardPtr CardOf(const RoleCard& role, const CardRef& ref) {
    if (&role == RoleCard::Me.get()) {
        const auto place = static_cast<std::size_t>(ref.place);
        return place < role.handCards.size() ? role.handCards[place] : nullptr;
    }
    // The one in the other's hand has its number and its tags already: making this one must not move the run on.
    const NormalCardPtr card = CardManager::CreateCard(ref.id, ref.level);
    if (!card) return nullptr;
    card->Init({});
    card->ResetExVal(ref.extraVal);
    if (const auto food = std::dynamic_pointer_cast<BaseFood>(card)) food->isRoast = ref.isRoast;
    return card;
}

CountDown UseHandCard(const RolePtr& role, const PlayerAction& action, By by) {
    const NormalCardPtr card = CardOf(*role, action.card);
    if (!card) {
        // A player's card may have left the hand while it was on its way.
        if (by == By::Record) engine::Log::Error("使用的卡片无效，已忽略: " + std::to_string(action.card.id));
        return {};
    }
    if (by == By::Player && !Sight::AllowsCard(role, *card)) {
        Sight::Complain(role);
        return {};
    }
    Run().actions.Begin(action, by);
    const WeakOwner stands(TurnFlow::Standing());
    MovieHold hold = Board().HoldMovie();
    const bool isPlayedHere = role == RoleCard::Me && !PvpLink::Now().IsPlayback();
    const CountDown seen = isPlayedHere ? CountDown() : RunScreen::Now().ShowPlayed(*role, card);
    const CountDown effect = seen.End([role, card] {
        Run().UseHandCard(role, card);
        return GameLogic::DoHandCardEffect(card, role);
    });
    return effect.End(Settled).End([role, by, stands, hold]() mutable {
        hold.Release();
        // First the card: who falls by his own would else be heard to give up.
        if (stands.IsAlive() && by == By::Player) Run().Tell(Run().actions.All().back(), {});
        EM::Send(OperatorData{role, OperatorType::UseHandCard});
        if (!stands.IsAlive()) Run().RecoverStep(1);
    });
}

CountDown TakeGift(const RolePtr& role, const PlayerAction& action, By by) {
    const NormalCardPtr card = CardManager::CreateCard(action.card.id, 1);
    if (!card) return {};
    Run().actions.Begin(action, by);
    return GameLogic::DoCardEffect(card, Board().GetSpareView(card), role);
}

CountDown Undo(const PlayerAction& action, By by) {
    // What a record takes back was allowed when it was made.
    if (by == By::Player && Run().CanUndo() != BaseMapData::Undo::Possible) return {};
    Run().actions.Begin(action, by);
    Run().UndoStep();
    return {};
}

bool MayRevive() {
    return Run().IsOver() && Run().CanRevive();
}

CountDown Revive(const PlayerAction& action, By by) {
    if (!MayRevive()) return {};
    Run().actions.Begin(action, by);
    EM::Send(ReviveGranted{});
    return {};
}

// What was begun in the turn is undone, and it costs some health.
CountDown Timeout(const PlayerAction& action) {
    Run().actions.Begin(action, By::Record);
    const int steps = Run().GetStep() - action.step;
    engine::Log::Info("倒退 " + std::to_string(steps));
    if (steps > 0) Run().RecoverStep(steps);
    // Undone steps have put another role in the place of the one that the action was for.
    const RolePtr role = Run().RoleOf(action.userId);
    const ValChangeInfo loss(nullptr, -RoleCard::TimeoutLife, nullptr, ChangeType::System);
    const ValChangeResult result = role->ValChange(loss);
    role->TimeoutAdd();
    const std::string whose = role == RoleCard::Me ? "你的" : "对手的";
    RunScreen::Now().ShowTip(whose + "回合超时，失去" + std::to_string(RoleCard::TimeoutLife) + "点生命");
    CardUtils::PlayValChangeText(Board().GetRoleCardView(role), loss, result);
    return PvpMapData::Instance()->EndTurn(role).End([hold = Board().HoldMovie()] {});
}

}  // namespace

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
    Board().Clear();
    Run().GameStart();
    GameLogic::SetGameFilter();
    Board().ResetRolesView();
    Board().RefreshHand();
}

void TurnFlow::Close() {
    Board().Clear();
    Session::EndRun();
}

void TurnFlow::Withdraw() {
    isUntold = false;
    standing->Renew();
}

const Lifetime& TurnFlow::Standing() {
    return *standing;
}

CountDown TurnFlow::Do(const PlayerAction& action, By by) {
    if (by == By::Player && !replay.empty()) {
        // Automatic play finds its way again by itself, but not what the player chose on it.
        PlayerAction recorded = action;
        recorded.choices = std::move(replay.front().choices);
        replay.pop_front();
        return Do(recorded, By::Record);
    }
    const RolePtr role = Run().RoleOf(action.userId);
    if (!role) return {};
    switch (action.kind) {
        case PlayerAction::Kind::Move:
            return Move(role, action, by);
        case PlayerAction::Kind::Attack:
            return Attack(role, action, by);
        case PlayerAction::Kind::HandCard:
            return UseHandCard(role, action, by);
        case PlayerAction::Kind::Timeout:
            return Timeout(action);
        case PlayerAction::Kind::Gift:
            return TakeGift(role, action, by);
        case PlayerAction::Kind::Revival:
            return Revive(action, by);
        case PlayerAction::Kind::Undo:
            return Undo(action, by);
    }
    return {};
}

void TurnFlow::Replay(const std::vector<PlayerAction>& log) {
    replay.assign(log.begin(), log.end());
}

bool TurnFlow::Aim(const RolePtr& role, MoveDir dir) {
    if (!role->NowWeapon) return false;
    role->NowWeapon->SetAttackDir(dir);
    return !role->NowWeapon->targets.empty();
}

void TurnFlow::Idle() {
    // Also a redraw may set something going.
    if (!BaseMapData::Instance || Board().MoviePlaying() || !Run().IsSettled()) return;
    if (Board().IsUpToDate()) {
        AutoPlay();
    } else if (!BaseMapData::InChapter() || Run().gameStatus == GameStatus::Normal) {
        // Between two levels of a chapter the board stays as it is.
        constexpr int betweenCards = 50;
        Board().Refresh(betweenCards);
    }
    if (replay.empty()) return;
    const bool isRevival = replay.front().kind == PlayerAction::Kind::Revival;
    if (!(isRevival ? MayRevive() : CanOperate())) return;
    const PlayerAction next = std::move(replay.front());
    replay.pop_front();
    Board().AutoMove(next, By::Record);
}

bool TurnFlow::CanOperate() {
    if (!BaseMapData::Instance || Board().MoviePlaying() || !Board().IsUpToDate() || !Run().IsSettled()) return false;
    // Who comes second in a match still finds the turn moving.
    const GameStatus status = Run().gameStatus;
    return RoleCard::Me && RoleCard::Me->gameState == RoleGameState::Playing &&
           (status == GameStatus::Normal || status == GameStatus::Moving) && !AutoModeHandler::NowHandler();
}

}  // namespace duskvale
