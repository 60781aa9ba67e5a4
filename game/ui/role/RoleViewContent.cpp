#include "game/ui/role/RoleViewContent.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Object.h"
#include "game/data/config/CardTables.h"
#include "game/ui/role/RoleView.h"

namespace duskvale {
namespace {

constexpr float RotationStep = 13;  // degrees between neighbouring views
constexpr float XStep = 509;        // canvas units of drag for one step
constexpr float stepSeconds = 0.5f;
constexpr float enough = 4;  // degrees of drag that turn the wheel on

// The way of a step slows down towards its end; this is the moment at which so much of it is done.
float MomentOf(float part) {
    return 1 - std::cbrt(1 - part);
}

}  // namespace

void RoleViewContent::OnLoaded() {
    roleViews = object().GetAllBelow<RoleView>();
    for (const auto& [id, role] : CardTables::AllRoles()) _allRoles.push_back(&role);
}

void RoleViewContent::SetNowRole(int roleId) {
    const auto found =
        std::find_if(_allRoles.begin(), _allRoles.end(), [=](const RoleVo* role) { return role->id == roleId; });
    if (found != _allRoles.end()) _targetSelect = static_cast<int>(found - _allRoles.begin());
    Refresh();
}

void RoleViewContent::Refresh() {
    isMoving = false;
    _nowSelect = _targetSelect;
    for (std::size_t i = 0; i < roleViews.size(); ++i) {
        const int index = _nowSelect + static_cast<int>(i) - static_cast<int>(centre);
        roleViews[i]->object().SetActive(Has(index));
        if (Has(index)) roleViews[i]->SetData(*_allRoles[static_cast<std::size_t>(index)], *mode);
    }
    Show(0);
    if (onRest) onRest(true);
}

void RoleViewContent::Show(float angle) {
    angle_ = angle;
    for (std::size_t i = 0; i < roleViews.size(); ++i)
        roleViews[i]->SetRotation(angle + RotationStep * (static_cast<float>(i) - static_cast<float>(centre)));
}

// --- Turning

bool RoleViewContent::Turn(int step) {
    if (isMoving || !Has(_nowSelect + step)) return false;
    _targetSelect = _nowSelect + step;
    isMoving = true;
    // As if the step had begun where the finger took hold, so that it goes on without a jump.
    from = 0;
    to = -RotationStep * static_cast<float>(step);
    progress = MomentOf(std::clamp(angle_ / to, 0.f, 1.f));
    return true;
}

void RoleViewContent::OnFrame(float seconds) {
    if (!isMoving) return;
    progress += seconds / stepSeconds;
    if (progress >= 1) return Refresh();
    const float left = 1 - progress;
    Show(to + (from - to) * left * left * left);
}

// --- The finger

void RoleViewContent::Hold(float x) {
    if (isMoving) return;
    startTouch = x;
    if (onRest) onRest(false);
}

void RoleViewContent::Release() {
    if (!startTouch) return;
    startTouch.reset();
    if (angle_ == 0) return Refresh();
    if (angle_ < -enough && Next()) return;
    if (angle_ > enough && Pre()) return;
    isMoving = true;
    from = std::copysign(RotationStep, angle_);
    to = 0;
    progress = MomentOf(1 - angle_ / from);
}

void RoleViewContent::OnPointerDown(const engine::Pointer& pointer) {
    Hold(pointer.world.x);
}

void RoleViewContent::OnPointerUp(const engine::Pointer&) {
    Release();
}

// Also by the buttons of a view.
bool RoleViewContent::TakesDrag(engine::Vec2 way) const {
    return !isMoving && std::abs(way.x) > std::abs(way.y);
}

void RoleViewContent::OnPointerDrag(const engine::Pointer& pointer) {
    if (!startTouch) Hold(pointer.world.x);
    if (startTouch) Show(std::clamp((pointer.world.x - *startTouch) / XStep, -1.f, 1.f) * RotationStep);
}

void RoleViewContent::OnDragEnd(const engine::Pointer&) {
    Release();
}

void RoleViewContent::OnDisable() {
    startTouch.reset();
}

}  // namespace duskvale
