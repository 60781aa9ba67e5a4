#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "engine/input/Input.h"
#include "engine/scene/Component.h"
#include "game/data/config/Enums.h"

namespace duskvale {

class RoleView;
struct Mode;
struct RoleVo;

// All roles on a wheel that the player turns with the finger or with Next and Pre. Five views show those around the
// chosen one.
class RoleViewContent : public engine::Component, public engine::TouchTarget {
  public:
    // Told false when a finger takes hold of the wheel, and true when the wheel has come to rest.
    std::function<void(bool)> onRest;
    // Of the run that is prepared.
    const Mode* mode = nullptr;

    // True when a turn has begun.
    bool Next() { return Turn(1); }
    bool Pre() { return Turn(-1); }
    bool HasNext() const { return Has(_nowSelect + 1); }
    bool HasPre() const { return Has(_nowSelect - 1); }
    const RoleVo& NowRole() const { return *_allRoles[static_cast<std::size_t>(_nowSelect)]; }
    RoleView& NowRoleView() const { return *roleViews[centre]; }
    void SetNowRole(int roleId);
    void Refresh();

    void OnLoaded() override;
    void OnDisable() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;
    void OnPointerDown(const engine::Pointer& pointer) override;
    void OnPointerUp(const engine::Pointer& pointer) override;
    bool TakesDrag(engine::Vec2 way) const override;
    void OnPointerDrag(const engine::Pointer& pointer) override;
    void OnDragEnd(const engine::Pointer& pointer) override;

  private:
    static constexpr std::size_t centre = 2;

    bool Has(int index) const { return index >= 0 && index < static_cast<int>(_allRoles.size()); }
    bool Turn(int step);
    void Hold(float x);
    void Release();
    void Show(float angle);  // of the view in the middle

    std::vector<RoleView*> roleViews;  // live as long as this
    std::vector<const RoleVo*> _allRoles;
    int _nowSelect = 0, _targetSelect = 0;
    std::optional<float> startTouch;  // where the finger holds the wheel
    float angle_ = 0;                 // of the view in the middle

    // The running movement: from where, to where, and how much of it is done.
    bool isMoving = false;
    float from = 0, to = 0, progress = 0;
};

}  // namespace duskvale
