#pragma once
#include "engine/base/Geometry.h"
#include "engine/input/Input.h"
#include "engine/scene/Component.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// The board under the player's finger. It takes the presses that no window before it takes, tells taps from drags, and
// fixes a drag to one axis. Once a frame it tells the bus what happens; the board's answer is drawn in the same frame.
class Handle : public engine::Component, public engine::TouchTarget {
  public:
    // Pixels that a press may stray and still be a tap; and those after which a drag has a direction.
    static constexpr float ClickLength = 5;
    static constexpr float DirLength = 10;

    // A drag so far.
    struct MoveParam {
        MoveDir dir = MoveDir::None;
        // From where the drag began, in pixels, y upwards.
        engine::Vec2 point;
        // Seconds since the press; only at the end.
        float time = 0;
    };

    static void Frame();
    static bool IsHeld() { return isHeld; }
    // Whatever the pointer does until it is released is no matter of the board.
    static void Cancel();

    void OnPointerDown(const engine::Pointer&) override { isHeld = true; }
    void OnPointerUp(const engine::Pointer&) override { isHeld = false; }
    void OnPointerLost(const engine::Pointer&) override {
        isHeld = false;
        Cancel();
    }
    void OnDestroy() override { isHeld = false; }

  private:
    enum State { Idle, Pressed, Dragging, Cancelled };

    static void Drag();
    static void Release();
    static void Turn(MoveDir dir);
    static MoveParam Way(float time);

    static inline bool isHeld = false;
    static inline State touchState = Idle;
    static inline double touchTime = 0;
    // Where the press began; from the start of a drag on, where that began.
    static inline engine::Vec2 touchPoint, lastPoint;
    static inline engine::Vec2 pressWorld;
    static inline MoveDir _dir = MoveDir::None;
};

// ---- What it tells ------------------------------------------------------------------------------------------------

struct HandleTouched {
    static constexpr const char* Name = "HandleTouch";
};

struct HandleClicked {
    static constexpr const char* Name = "HandleClick";
    // Where the press began, in the world.
    engine::Vec2 at;
};

// A drag has got a direction, or another one on its axis.
struct HandleTurned {
    static constexpr const char* Name = "HandleDirChange";
    MoveDir dir = MoveDir::None;
};

struct HandleMoved {
    static constexpr const char* Name = "HandleMove";
    Handle::MoveParam drag;
};

// Back at its start, or taken away.
struct HandleMoveCancelled {
    static constexpr const char* Name = "HandleCancelMove";
};

struct HandleMoveEnded {
    static constexpr const char* Name = "HandleEndMove";
    Handle::MoveParam drag;
};

}  // namespace duskvale
