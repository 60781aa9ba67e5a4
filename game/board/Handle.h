#pragma once
#include "engine/base/Geometry.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// Tells taps from drags on the board, and fixes a drag to one axis. It looks at the primary pointer once a frame and
// tells the bus what happens: "HandleTouch", "HandleDirChange", "HandleMove", "HandleCancelMove", "HandleEndMove" and
// "HandleClick". The board's answer is drawn in the same frame.
class Handle {
  public:
    // Pixels that a press may stray and still be a tap; and those after which a drag has a direction.
    static constexpr float ClickLength = 5;
    static constexpr float DirLength = 10;

    // The payload of "HandleMove" and "HandleEndMove", as a pointer that holds only during the call.
    struct MoveParam {
        MoveDir dir = MoveDir::None;
        // From where the drag began, in pixels, y upwards.
        engine::Vec2 point;
        // Seconds since the press; only at the end.
        float time = 0;
    };

    static void Frame();
    // Whatever the pointer does until it is released is no matter of the board.
    static void Cancel();

  private:
    enum State { Idle, Pressed, Dragging, Cancelled };

    static void Drag();
    static void Release();
    static void Turn(MoveDir dir);
    static void SendMove(const char* event, float time);

    static inline State touchState = Idle;
    static inline double touchTime = 0;
    // Where the press began; from the start of a drag on, where that began.
    static inline engine::Vec2 touchPoint, lastPoint;
    static inline engine::Vec2 pressWorld;
    static inline MoveDir _dir = MoveDir::None;
};

}  // namespace duskvale
