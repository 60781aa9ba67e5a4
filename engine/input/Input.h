#pragma once
#include <string>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

namespace engine {

class Component;
class Graphic;
class Scene;

struct Pointer {
    Vec2 world;   // canvas units
    Vec2 screen;  // pixels, from the lower left
};

// What components derive from (beside Component) to be told of the pointer. The nearest target at or above the
// touched graphic is the pressed one.
class TouchTarget {
  public:
    virtual ~TouchTarget() = default;
    virtual void OnPointerDown(const Pointer&) {}
    virtual void OnPointerUp(const Pointer&) {}     // wherever it went up, or when a drag takes the press away
    virtual void OnPointerClick(const Pointer&) {}  // down and up on the same target, without a drag
    // In place of going up: nobody will tell where, and the press was not meant.
    virtual void OnPointerLost(const Pointer& pointer) { OnPointerUp(pointer); }

    // Once a held pointer has left its place, the nearest target at or above the touched graphic that answers yes
    // takes the drag, so that a list can be pulled by the buttons in it. `way` leads from the place of the press.
    virtual bool TakesDrag(Vec2 /*way*/) const { return false; }
    virtual void OnPointerDrag(const Pointer&) {}  // every frame in which the pointer moved
    virtual void OnDragEnd(const Pointer&) {}

    // The pointer went down on this target or on something below it: a gliding list stops.
    virtual void OnPressInside(const Pointer&) {}
    // True: taken; otherwise the next target above is asked.
    virtual bool OnWheel(const Pointer&, float /*steps*/) { return false; }
};

// What hears typed text and keys while it has the keyboard focus.
class KeyTarget {
  public:
    virtual ~KeyTarget() = default;
    virtual void OnText(const std::string& text) = 0;
    // Text that an input method still composes; it comes again and again, and is empty at the end.
    virtual void OnComposing(const std::string& text) = 0;
    virtual void OnKey(const std::string& key) = 0;
};

// The primary pointer and the keys, both as notices and to be asked at any time. Real events and tests feed the same
// queue; a frame takes at most one change of the button from it, so that a quick tap is still seen as down, then up.
class Input {
  public:
    // Lost: another window has taken the pointer. What is dragged goes back to its place, and nothing is clicked.
    enum class Kind { Down, Move, Up, Lost, Wheel, Text, Composing, Key };
    struct Event {
        Kind kind;
        Vec2 screen;
        std::string text = {};  // typed text, or the key's name: "Backspace", "Return", "Escape", "Left" ...
        float wheel = 0;        // steps, positive away from the player: towards the top
    };

    void Post(Event event);

    bool held() const { return held_; }
    bool wentDown() const { return wentDown_; }  // in this frame
    bool wentUp() const { return wentUp_; }
    const Pointer& pointer() const { return pointer_; }
    // The graphic that the latest press touched; none when it went past the interface.
    Ref<Component> touched() const { return touched_; }

    // The component that hears typed text, such as an input field; a KeyTarget. A press elsewhere takes it away.
    Ref<Component> keyboardFocus;

    void Frame(Scene& scene, Vec2 canvas, Vec2 screenSize);

    // The foremost active graphic that takes touches at a point of the canvas.
    static Graphic* Hit(Scene& scene, Vec2 world);

  private:
    void Handle(Scene& scene, const Event& event);
    void Down(Scene& scene);
    void Drag();
    void Up(Scene& scene, bool isMeant);
    void Wheel(Scene& scene, float steps);

    std::vector<Event> events_;
    Pointer pointer_, down_;  // now, and where the press began
    Ref<Component> touched_, pressed_, dragged_;
    bool held_ = false, wentDown_ = false, wentUp_ = false;
};

}  // namespace engine
