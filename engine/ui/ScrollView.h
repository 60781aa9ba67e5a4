#pragma once
#include <functional>

#include "engine/input/Input.h"
#include "engine/scene/Component.h"

namespace engine {

// A window onto a larger content that can be pulled, flicked and wheeled. It glides on after a flick and gives a
// little beyond its edges. Cutting off what lies outside is the work of a Mask on the viewport.
class ScrollView : public Component, public TouchTarget {
  public:
    Ref<Object> viewport;  // none: the view's own object
    Ref<Object> content;   // moves within the viewport; its size is up to others
    bool horizontal = false, vertical = true;
    bool locked = false;    // stands still for the player; code may still move it
    float wheelStep = 120;  // canvas units
    float glide = 0.135f;   // the part of its speed that is left after a second without a finger
    std::function<void()> onMove;

    Object& Viewport() const;
    void Stop() { velocity_ = {}; }
    // Shows the start of the content: its top and its left.
    void JumpToStart();
    // Moves the content so that no gap shows, as far as it is large enough.
    void Clamp();

    void Describe(Fields& fields) override;
    bool WantsFrames() const override { return true; }
    void OnLateFrame(float seconds) override;
    void OnDisable() override;

    bool TakesDrag(Vec2 way) const override;
    void OnPressInside(const Pointer&) override { Stop(); }
    void OnPointerDrag(const Pointer& pointer) override;
    void OnDragEnd(const Pointer& pointer) override;
    bool OnWheel(const Pointer& pointer, float steps) override;

  private:
    Vec2 Gap() const;  // how the content must move so that no gap shows
    void MoveBy(Vec2 way);

    Vec2 velocity_;  // in the viewport's space, a second
    Vec2 grip_;      // where the pointer holds the content, from the content's place
    Vec2 last_;      // the content's place in the frame before
    bool dragging_ = false;
};

}  // namespace engine
