#include "game/board/Handle.h"

#include <cmath>

#include "engine/Engine.h"
#include "game/framework/base/EM.h"

namespace duskvale {

using engine::Vec2;

void Handle::Frame() {
    const engine::Input& input = engine::Engine::Get().input();
    const Vec2 now = input.pointer().screen;
    switch (touchState) {
        case Cancelled:
            if (!isHeld) touchState = Idle;
            return;
        case Idle:
            if (!isHeld) return;
            touchState = Pressed;
            touchTime = engine::Engine::Get().time();
            touchPoint = now;
            pressWorld = input.pointer().world;
            EM::Send(HandleTouched{});
            return;
        case Pressed:
            if (!isHeld) return Release();
            if ((now - touchPoint).Length() <= ClickLength) return;
            touchState = Dragging;
            touchPoint = lastPoint = now;
            _dir = MoveDir::None;
            return;
        case Dragging:
            if (!isHeld) return Release();
            if ((now - touchPoint).Length() < 1) return;
            lastPoint = now;
            Drag();
    }
}

void Handle::Drag() {
    const Vec2 way = lastPoint - touchPoint;
    if (_dir == MoveDir::None) {
        if (way.Length() <= DirLength) return;
        if (std::abs(way.x) > std::abs(way.y)) return Turn(way.x > 0 ? MoveDir::Right : MoveDir::Left);
        return Turn(way.y > 0 ? MoveDir::Up : MoveDir::Down);
    }
    if (way.x > 0 && _dir == MoveDir::Left) Turn(MoveDir::Right);
    if (way.x < 0 && _dir == MoveDir::Right) Turn(MoveDir::Left);
    if (way.y > 0 && _dir == MoveDir::Down) Turn(MoveDir::Up);
    if (way.y < 0 && _dir == MoveDir::Up) Turn(MoveDir::Down);
    if (way.Length() >= DirLength) return EM::Send(HandleMoved{Way(0)});
    _dir = MoveDir::None;
    EM::Send(HandleMoveCancelled{});
}

void Handle::Turn(MoveDir dir) {
    _dir = dir;
    EM::Send(HandleTurned{dir});
}

void Handle::Release() {
    // First, since a listener may cancel.
    const State before = std::exchange(touchState, Idle);
    if (before == Pressed) {
        EM::Send(HandleClicked{pressWorld});
    } else if (_dir == MoveDir::None) {
        EM::Send(HandleMoveCancelled{});
    } else {
        EM::Send(HandleMoveEnded{Way(static_cast<float>(engine::Engine::Get().time() - touchTime))});
    }
}

Handle::MoveParam Handle::Way(float time) {
    return {_dir, lastPoint - touchPoint, time};
}

void Handle::Cancel() {
    const State before = std::exchange(touchState, Cancelled);
    if (before == Pressed || before == Dragging) EM::Send(HandleMoveCancelled{});
}

}  // namespace duskvale
