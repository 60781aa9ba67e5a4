#include "game/board/SceneCardManager.h"

#include <algorithm>
#include <cmath>

#include "game/board/SceneMap.h"
#include "game/board/SceneRoleCard.h"
#include "game/board/describe/CardDescribeWindow.h"
#include "game/board/effects/TalkBox.h"
#include "game/data/ids/CardIds.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/framework/window/UIM.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/PvpLink.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/modes/LevelMapData.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/AutoModeHandler.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/RunLog.h"
#include "game/rules/run/Sight.h"
#include "game/rules/run/TurnFlow.h"

namespace duskvale {

using engine::Vec2;

namespace {

// Ends when the player has read it.
CountDown Describe(const ViewPtr& view) {
    const CountDown read = CountDown::Start(1);
    UIM::Open<CardDescribeWindow>([view, read](CardDescribeWindow& window) {
        window.SetData(view);
        window.StartCd().End([read] { read.Next(); });
    });
    return read;
}

bool IsWide(MoveDir dir) {
    return dir == MoveDir::Left || dir == MoveDir::Right;
}

}  // namespace

SceneCardManager::SceneCardManager(engine::Object& cardLayer, engine::Object& veil)
    : SceneCardManager(cardLayer, std::make_unique<SceneCardSelect>(veil)) {}

SceneCardManager::SceneCardManager(engine::Object& cardLayer, std::unique_ptr<SceneCardSelect> select)
    : BoardPicture(cardLayer), layer(cardLayer), cardSelect(std::move(select)) {
    ListenToHandle();
    EM::Add<BoardRedrawn>(life, [this] { CheckStore(); });
    EM::Add<NowTurnRoleChanged>(life, [this] { ResetGameMark(); });
}

SceneCardManager::~SceneCardManager() = default;

SceneRoleCard* SceneCardManager::RoleView(const RolePtr& role) const {
    return dynamic_cast<SceneRoleCard*>(Board().GetRoleCardView(role).get());
}

void SceneCardManager::DrawCleared() {
    BoardPicture::DrawCleared();
    movedCard.clear();
    clickEnable = moveEnable = isDragged = false;
    cardSelect->Clear();
}

// ---- Gestures ------------------------------------------------------------------------------------------------------

void SceneCardManager::ListenToHandle() {
    EM::Add<HandleTouched>(life, [this] { OnHandleTouch(); });
    EM::Add<HandleMoveCancelled>(life, [this] { GoHome(); });
    EM::Add<HandleTurned>(life, [this](const HandleTurned& event) { OnHandleDirChange(event.dir); });
    EM::Add<HandleClicked>(life, [this](const HandleClicked& event) { OnHandleClick(event.at); });
    EM::Add<HandleMoved>(life, [this](const HandleMoved& event) { OnHandleMove(event.drag); });
    EM::Add<HandleMoveEnded>(life, [this](const HandleMoveEnded& event) { OnHandleEndMove(event.drag); });
}

bool SceneCardManager::CheckHandleDisable() const {
    if (!BaseMapData::isGaming || IsMoving() || Board().MoviePlaying() || SceneMap::IsOpenSelectCard()) return true;
    if (SceneMap::ActionCount() > 0 || AutoModeHandler::NowHandler()) return true;
    return RunScreen::Now().HoldsTouch();
}

void SceneCardManager::OnHandleTouch() {
    isDragged = false;
    if (SceneMap::IsOpenSelectCard()) {
        clickEnable = true;
        moveEnable = false;
    } else if (CheckHandleDisable()) {
        clickEnable = moveEnable = false;
        Handle::Cancel();
        if (!RunScreen::Now().HoldsTouch()) TellWhoseTurn();
    } else {
        clickEnable = true;
        moveEnable = Run().IsMyTurn();
    }
}

void SceneCardManager::OnHandleDirChange(MoveDir dir) {
    SceneRoleCard* view = moveEnable ? RoleView(RoleCard::Me) : nullptr;
    if (!view) return;
    // On its way back from a drag before, it starts from its cell.
    if (!isDragged) view->DrawCell();
    view->SetViewOrientation(dir);
}

float SceneCardManager::Progress(const Handle::MoveParam& drag) const {
    // Nearly the way from cell to cell; a drag is the same on every part of the board.
    constexpr float spaceX = 156, spaceY = 205;
    const Vec2 canvas = drag.point * SceneMap::CanvasUnitsPerPixel();
    const Vec2 way = layer->ToLocal(canvas) - layer->ToLocal({});
    return std::abs(IsWide(drag.dir) ? way.x / spaceX : way.y / spaceY);
}

// So far towards the next cell. It rises on the first part of the way.
void SceneCardManager::Place(SceneRoleCard& view, MoveDir dir, float pro) {
    constexpr float risen = 0.2f;
    const Vec2 start = SceneBaseCard::Grid2Screen(view.gridPos);
    const Vec2 end = SceneBaseCard::Grid2Screen(CardUtils::MoveToNext(view.gridPos, dir));
    view.LocalPos(start + (end - start) * pro);
    view.object()->SetScale(SceneBaseCard::DefaultScale * (1 + rise * std::min(pro / risen, 1.0f)));
    view.SetAddSortLayer(SceneBaseCard::MoveLayer);
}

void SceneCardManager::OnHandleMove(const Handle::MoveParam& drag) {
    SceneRoleCard* view = moveEnable ? RoleView(RoleCard::Me) : nullptr;
    if (!view) return;
    Pull(*view, drag.dir, Progress(drag));
}

void SceneCardManager::Pull(SceneRoleCard& view, MoveDir dir, float pro) {
    isDragged = true;
    pro = std::min(pro, 1.0f);
    const bool isForbidden = IsForbidden(dir);
    if (!isForbidden && TurnFlow::Aim(RoleCard::Me, dir)) {
        Place(view, dir, 0);
        return DrawAim(view, dir, pro, RoleCard::Me->NowWeapon->targets);
    }
    EndAim(view);
    const bool isOpen = !isForbidden && Run().CheckMove(*RoleCard::Me, dir);
    Place(view, dir, isOpen ? pro : std::min(pro, closedWay));
}

void SceneCardManager::DrawAim(SceneRoleCard& view, MoveDir dir, float pro, const std::vector<ViewPtr>& targets) {
    view.OnAttack(dir, pro, targets);
}

void SceneCardManager::EndAim(SceneRoleCard& view) {
    view.StopAttack();
}

void SceneCardManager::GoHome() {
    // Only what the player has drawn: something else may be moving the role.
    if (!std::exchange(isDragged, false)) return;
    SceneRoleCard* view = RoleView(RoleCard::Me);
    if (!view) return;
    EndAim(*view);
    constexpr float seconds = 0.1f;
    view->DrawMove(view->gridPos, seconds, engine::Ease::OutCubic);
}

void SceneCardManager::OnHandleEndMove(const Handle::MoveParam& drag) {
    if (!moveEnable) TellWhoseTurn();
    if (!moveEnable || IsRefused(drag.dir)) return GoHome();
    constexpr float quick = 0.3f, enough = 0.5f;
    float pro = Progress(drag);
    const bool isAttack = TurnFlow::Aim(RoleCard::Me, drag.dir) || LacksWeapon(drag.dir);
    if (drag.time < quick && !isAttack) pro *= 2;
    if (!isAttack && pro < enough) return GoHome();
    Act(drag.dir, pro);
}

bool SceneCardManager::IsRefused(MoveDir dir) const {
    return Board().MoviePlaying() || IsForbidden(dir);
}

bool SceneCardManager::LacksWeapon(MoveDir dir) const {
    const CardPtr opponent = Run().GetBaseData(CardUtils::MoveToNext(RoleCard::Me->Pos(), dir));
    return !RoleCard::Me->NowWeapon && opponent && opponent->IsRole() && RoleView(RoleCard::Me);
}

void SceneCardManager::Act(MoveDir dir, float pro) {
    const RolePtr me = RoleCard::Me;
    const bool isAttack = TurnFlow::Aim(me, dir);
    if (LacksWeapon(dir)) TalkBox::CardTalk(*RoleView(me), "没有武器，打不到对手");
    if (!isAttack && !Run().CheckMove(*me, dir)) return GoHome();
    const PlayerAction action = isAttack ? PlayerAction::Attack(*me, dir) : PlayerAction::Move(*me, dir);
    Start(me, action, pro).End([action] { TurnFlow::Do(action, By::Player); });
}

void SceneCardManager::OnHandleClick(Vec2 world) {
    if (!clickEnable) return;
    if (SceneMap::IsOpenSelectCard()) {
        if (const ViewPtr view = GetCardByPosition(world, true)) SceneMap::OnSelect(view);
        return;
    }
    const ViewPtr view = GetCardByPosition(world, false);
    if (!view) return;
    if (!Sight::Reaches(*RoleCard::Me, view->gridPos)) return Sight::Complain(RoleCard::Me);
    Describe(view);
}

ViewPtr SceneCardManager::GetCardByPosition(Vec2 world, bool includeDead) const {
    constexpr float CardWidth = 150, CardHeight = 200;
    const Vec2 point = layer->ToLocal(world);
    for (int row = 0; row < BaseMapData::RowCount; ++row) {
        for (int col = 0; col < BaseMapData::ColCount; ++col) {
            const Vec2 corner = SceneBaseCard::Grid2Screen({row, col}) - Vec2{CardWidth, CardHeight} / 2;
            if (!engine::Rect{corner.x, corner.y, CardWidth, CardHeight}.Contains(point)) continue;
            const CardPtr card = Run().GetBaseData(Cell{row, col});
            if (card && card->IsRole()) return Board().GetCardView(card);
            return card || includeDead ? Board().GetCellView({row, col}) : nullptr;
        }
    }
    return nullptr;
}

// ---- Moves and strikes ---------------------------------------------------------------------------------------------

CountDown SceneCardManager::DrawWalk(const PlayerAction& action) {
    using enum PlayerAction::Kind;
    const RolePtr role = Run().RoleOf(action.userId);
    const bool isSeen = role && (action.kind == Move || (action.kind == Attack && TurnFlow::Aim(role, action.dir)));
    if (!isSeen) return {};
    if (runLogEnabled) RunLog("角色[", role->GetName(), "]自动移动");
    return Start(role, action, 0);
}

CountDown SceneCardManager::Start(const RolePtr& role, const PlayerAction& action, float pro) {
    isDragged = false;
    movedCard.push_back({role, action, pro, CountDown::Start(1), Board().HoldMovie()});
    return movedCard.back().arrived;
}

void SceneCardManager::Frame() {
    for (MoveTarget& move : movedCard) Step(move);
    std::erase_if(movedCard, [](const MoveTarget& move) { return move.pro >= 1; });
}

void SceneCardManager::Step(MoveTarget& move) {
    move.pro = std::min(move.pro + stride, 1.0f);
    if (SceneRoleCard* view = RoleView(move.role)) {
        if (move.action.kind == PlayerAction::Kind::Attack && move.role->NowWeapon)
            DrawAim(*view, move.action.dir, move.pro, move.role->NowWeapon->targets);
        else
            Place(*view, move.action.dir, move.pro);
    }
    if (move.pro >= 1) FM::Nextframe({Session::RunLife(), [this, move] { Complete(move); }});
}

void SceneCardManager::Complete(const MoveTarget& move) {
    // Held until the run has taken over.
    if (SceneRoleCard* view = RoleView(move.role)) {
        EndAim(*view);
        view->ResetSortLayer(SceneBaseCard::MoveLayer);
    }
    if (move.action.kind != PlayerAction::Kind::Attack) return move.arrived.Next();
    // The blow falls when the thrust arrives.
    const WeaponPtr weapon = move.role->NowWeapon;
    const bool hasTarget = weapon && !weapon->targets.empty();
    const CountDown thrust =
        hasTarget ? PlayLunge(Board().GetRoleCardView(move.role), weapon->targets.front(), 0.1f) : CountDown();
    thrust.End([move] { move.arrived.Next(); });
}

// ---- What cards and bosses ask of the player -----------------------------------------------------------------------

std::optional<Pick> SceneCardManager::Choose(const std::vector<ViewPtr>& candidates, int count, int iconType,
                                             bool places) {
    return cardSelect->Start(candidates, count, iconType, places);
}

CountDown SceneCardManager::BossIn(const MonsterPtr& boss) {
    const auto level = LevelMapData::Instance();
    if (level->GetBossState(boss->Id()) != LevelMapData::NotShown) return {};
    level->SetBossState(boss->Id(), LevelMapData::Showing);
    // Nobody waits for it, but the board does.
    FM::Nextframe({Session::RunLife(), [this, level, boss, hold = Board().HoldMovie()] {
                       RunScreen::Now()
                           .BossTalk(boss)
                           .End([this, level, boss, hold, alive = WeakOwner(Session::RunLife())]() -> CountDown {
                               if (!alive.IsAlive()) return {};
                               level->SetBossState(boss->Id(), LevelMapData::Shown);
                               const ViewPtr view = Board().GetCardView(boss);
                               return view && view->isShow ? Describe(view) : CountDown();
                           })
                           .End([hold] {});
                   }});
    return {};
}

ViewPtr SceneCardManager::GetBossViewForce(const MonsterPtr& boss) {
    const Cell me = RoleCard::Me->Pos();
    if (boss->Pos() != me) return Board().GetCardView(boss->Pos());
    BaseMapData& model = Run();
    Cell cell;
    const std::vector<Cell> empty = model.GetEmptyPos();
    if (!empty.empty()) {
        // What only pictures need does not move the run's own luck on.
        TinyMT32Random random = model.Aside(*boss);
        cell = empty[static_cast<std::size_t>(random.Next(static_cast<int>(empty.size())))];
    } else {
        for (MoveDir dir : {MoveDir::Up, MoveDir::Down, MoveDir::Left, MoveDir::Right}) {
            cell = CardUtils::MoveToNext(me, dir);
            if (BaseMapData::CheckRange(cell)) break;
        }
    }
    if (const CardPtr card = model.GetBaseData(cell, true))
        model.ReplaceCard(card, boss);
    else
        model.AddCard(boss, cell);
    const ViewPtr view = Board().GetCellView(cell);
    Board().SetData(view, boss);
    Board().Show(view);
    return view;
}

// ---- Small sweeps --------------------------------------------------------------------------------------------------

void SceneCardManager::CardUpgrade(int cardId) {
    const auto isOfKind = [cardId](const CardView& view) { return !view.c->IsMonster() && view.c->Id() == cardId; };
    for (const ViewPtr& view : Board().GetCards(isOfKind)) RefreshValue(view, false);
}

void SceneCardManager::ResetGameMark() {
    if (!BaseMapData::InMatch()) return;
    const RolePtr inTurn = Run().RoleInTurn();
    for (const ViewPtr& view : Board().RoleViews()) static_cast<SceneRoleCard&>(*view).SetGameMark(view->c == inTurn);
}

void SceneCardManager::TellWhoseTurn() const {
    if (!BaseMapData::InMatch() || Run().IsOver()) return;
    const auto isOthersTurn = [] {
        const RolePtr inTurn = BaseMapData::Instance ? Run().RoleInTurn() : nullptr;
        return inTurn && inTurn != RoleCard::Me;
    };
    const bool isPlayback = PvpLink::Now().IsPlayback();
    const SceneRoleCard* me = RoleView(RoleCard::Me);
    if (!me || (!isPlayback && !isOthersTurn())) return;
    TalkBox::CardTalk(*me, isPlayback ? "正在回放" : "现在是对手的回合");
    if (TalkBox* box = TalkBox::Shared(); box && !isPlayback) box->ShowWhile(isOthersTurn);
}

void SceneCardManager::CheckStore() {
    const auto isStore = [](const CardView& view) {
        return !view.c->IsMonster() && view.c->Id() == CardIds::KaPianShangDian;
    };
    const std::vector<ViewPtr> stores = Board().GetCards(isStore);
    if (!stores.empty()) RunScreen::Now().ShowStore(stores.front());
}

}  // namespace duskvale
