#pragma once
#include <string>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Handle.h"

namespace engine {

class Component;
class Scene;

struct Pointer {
    Vec2 world;   // canvas units
    Vec2 screen;  // pixels, from the lower left
};

// What components derive from (beside Component) to be told of the pointer. The nearest target at or above the
// touched graphic hears it.
class TouchTarget {
  public:
    virtual ~TouchTarget() = default;
    virtual void OnPointerDown(const Pointer&) {}
    virtual void OnPointerUp(const Pointer&) {}     // wherever it went up
    virtual void OnPointerClick(const Pointer&) {}  // down and up on the same target
    virtual void OnPointerDrag(const Pointer&) {}   // every frame in which a held pointer moved
};

// The primary pointer and the keys, both as notices and to be asked at any time. Real events and tests feed the same
// queue; a frame takes at most one change of the button from it, so that a quick tap is still seen as down, then up.
class Input {
  public:
    enum class Kind { Down, Move, Up, Text, Key };
    struct Event {
        Kind kind;
        Vec2 screen;
        std::string text;  // typed text, or the key's name: "Backspace", "Return", "Escape", "Left" ...
    };

    void Post(Event event);

    bool held() const { return held_; }
    bool wentDown() const { return wentDown_; }  // in this frame
    bool wentUp() const { return wentUp_; }
    const Pointer& pointer() const { return pointer_; }

    // The component that hears typed text, such as an input field.
    Ref<Component> keyboardFocus;

    void Frame(Scene& scene, Vec2 canvas, Vec2 screenSize);

  private:
    std::vector<Event> events_;
    Pointer pointer_;
    Ref<Component> pressed_;
    bool held_ = false, wentDown_ = false, wentUp_ = false;
};

}  // namespace engine
