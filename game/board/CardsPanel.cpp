#include "game/board/CardsPanel.h"

#include <algorithm>
#include <cmath>

#include "engine/Engine.h"
#include "engine/scene/PartOf.h"
#include "game/board/CardSelectPanel.h"
#include "game/board/SceneMap.h"
#include "game/board/SceneRoleCard.h"
#include "game/board/parts/CardMarks.h"
#include "game/framework/base/EM.h"
#include "game/rules/border/PvpLink.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/modes/PvpMapData.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/TurnFlow.h"

namespace duskvale {

using engine::Vec2;

namespace {

// The arrow begins as long as that, and grows until it reaches the next cell.
constexpr float arrowMinLen = 60;

float Pitch(MoveDir dir) {
    const Vec2 way =
        SceneBaseCard::Grid2Screen(CardUtils::MoveToNext({0, 0}, dir)) - SceneBaseCard::Grid2Screen({0, 0});
    return way.Length();
}

// The part of a way that leads in this direction; below 0 when it leads back.
float Along(Vec2 way, MoveDir dir) {
    const Cell next = CardUtils::MoveToNext({0, 0}, dir);
    return way.x * static_cast<float>(next.col) - way.y * static_cast<float>(next.row);
}

}  // namespace

CardsPanel::CardsPanel(engine::Object& cardLayer, engine::Object& veil)
    : SceneCardManager(cardLayer, std::make_unique<CardSelectPanel>(cardLayer, veil)),
      atkArrow(engine::PartOf(cardLayer, "atkArrow")) {
    stride = 0.1f;
    rise = 0.1f;
    closedWay = 0.2f;
    atkArrow->SetActive(false);
    EM::Add<PvpTimeChanged>(life, [this](const PvpTimeChanged& time) { isTimeRunning = time.isRunning; });
}

CardsPanel::~CardsPanel() = default;

void CardsPanel::DrawCleared() {
    SceneCardManager::DrawCleared();
    touch = Touch::Free;
    attackAims.clear();
    if (atkArrow) atkArrow->SetActive(false);
}

void CardsPanel::Frame() {
    ShowTurnTime();
    SceneCardManager::Frame();
}

void CardsPanel::ShowTurnTime() {
    if (!BaseMapData::InMatch()) return;
    // The turns of a past match have no end to wait for.
    const bool isLive = isTimeRunning && !Run().IsOver() && !PvpLink::Now().IsPlayback();
    const int left = isLive ? PvpMapData::Instance()->GetTimeout() : 0;
    const RolePtr inTurn = Run().RoleInTurn();
    for (const ViewPtr& each : Board().RoleViews()) {
        auto& view = static_cast<SceneRoleCard&>(*each);
        left > 0 && view.c == inTurn ? view.ShowCountDown(left) : view.HideCountDown();
    }
}

// ---- The finger ----------------------------------------------------------------------------------------------------

void CardsPanel::ReadFinger() {
    if (!Handle::IsHeld()) {
        if (std::exchange(touch, Touch::Free) == Touch::Held) TouchEnd();
    } else if (touch == Touch::Free) {
        TouchBegin();
    } else if (touch == Touch::Held) {
        TouchMove();
    }
}

void CardsPanel::TouchBegin() {
    touch = CheckHandleDisable() ? Touch::Refused : Touch::Held;
    if (touch == Touch::Refused && !RunScreen::Now().HoldsTouch()) TellWhoseTurn();
    startTouchTime = engine::Engine::Get().time();
    startTouchPos = lastTouchPos = engine::Engine::Get().input().pointer().screen;
    moveDir = MoveDir::None;
    pulled = 0;
}

void CardsPanel::TouchMove() {
    constexpr float leastStep = 5, leastWay = 20;
    constexpr double rest = 0.05;
    const Vec2 now = engine::Engine::Get().input().pointer().screen;
    const Vec2 way = now - lastTouchPos;
    if (way.Length() < leastStep) return;
    if (moveDir == MoveDir::None) {
        if (engine::Engine::Get().time() - startTouchTime < rest || way.Length() < leastWay) return;
        const bool isWide = std::abs(way.x) > std::abs(way.y);
        SetMoveDir(isWide ? (way.x > 0 ? MoveDir::Right : MoveDir::Left) : (way.y > 0 ? MoveDir::Up : MoveDir::Down));
    }
    SceneRoleCard* view = RoleView(RoleCard::Me);
    if (moveDir == MoveDir::None || !view) return;
    lastTouchPos = now;

    float step = std::copysign(Progress({moveDir, way}), Along(way, moveDir));
    if (TurnFlow::Aim(RoleCard::Me, moveDir)) step *= Pitch(moveDir) / (Pitch(moveDir) - arrowMinLen);
    pulled = std::clamp(pulled + std::clamp(step, -stride, stride), 0.0f, 1.0f);
    Pull(*view, moveDir, pulled);
    // Back at home it may turn another way.
    if (pulled > 0) return;
    EndAim(*view);
    moveDir = MoveDir::None;
}

void CardsPanel::TouchEnd() {
    constexpr double quickTime = 0.3;
    constexpr float quickWay = 80, enough = 0.5f;
    const Vec2 way = engine::Engine::Get().input().pointer().screen - startTouchPos;
    const bool isQuick = engine::Engine::Get().time() - startTouchTime < quickTime;
    if (!Run().IsMyTurn() && way.Length() > Handle::ClickLength) TellWhoseTurn();
    if (isQuick && moveDir == MoveDir::None) SetMoveDir(SlideDir(way * SceneMap::CanvasUnitsPerPixel()));
    // Who brings the finger back to where it began has thought better of it.
    const bool isBack = way.Length() < Handle::ClickLength;
    if (moveDir == MoveDir::None || isBack || IsRefused(moveDir)) return GoHome();
    const bool isStrike = TurnFlow::Aim(RoleCard::Me, moveDir) || LacksWeapon(moveDir);
    const bool isMeant = isQuick ? way.Length() >= quickWay || isStrike : pulled > enough;
    isMeant ? Act(moveDir, pulled) : GoHome();
}

void CardsPanel::SetMoveDir(MoveDir dir) {
    SceneRoleCard* view = RoleView(RoleCard::Me);
    moveDir = view && Run().IsMyTurn() && !IsRefused(dir) ? dir : MoveDir::None;
    if (moveDir == MoveDir::None) return;
    // On its way back from a drag before, it starts from its cell.
    view->DrawCell();
    view->SetViewOrientation(dir);
}

MoveDir CardsPanel::SlideDir(Vec2 way) const {
    constexpr float length = 160, flat = 0.6283185f, steep = 0.9424778f;
    const float angle = std::atan2(std::abs(way.y), std::abs(way.x));
    if (way.Length() < length || angle <= flat || angle >= steep) return MoveDir::None;
    const auto isOpen = [](MoveDir dir) { return Run().CheckMove(*RoleCard::Me, dir) != nullptr; };
    const MoveDir wide = way.x > 0 ? MoveDir::Right : MoveDir::Left, high = way.y > 0 ? MoveDir::Up : MoveDir::Down;
    if (isOpen(wide) == isOpen(high)) return MoveDir::None;
    return isOpen(wide) ? wide : high;
}

// ---- The weapon ----------------------------------------------------------------------------------------------------

void CardsPanel::DrawAim(SceneRoleCard& view, MoveDir dir, float pro, const std::vector<ViewPtr>& targets) {
    atkArrow->SetActive(true);
    atkArrow->SetLocalPosition(view.LocalPos());
    atkArrow->SetRotation(90 * static_cast<float>(1 - static_cast<int>(dir)));
    atkArrow->SetSize({atkArrow->size().x, arrowMinLen + pro * (Pitch(dir) - arrowMinLen)});
    attackAims.resize(targets.size());
    for (std::size_t i = 0; i < targets.size(); ++i) {
        const SceneBaseCard* target = Of(targets[i]);
        if (!target) continue;
        if (!attackAims[i]) attackAims[i] = std::make_unique<AttackAim>(cardLayer(), *view.object());
        attackAims[i]->object().SetLocalPosition(target->LocalPos());
        attackAims[i]->SetPro(pro);
    }
}

void CardsPanel::EndAim(SceneRoleCard&) {
    attackAims.clear();
    atkArrow->SetActive(false);
}

}  // namespace duskvale
