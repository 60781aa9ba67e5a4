#pragma once
#include "engine/input/Input.h"
#include "engine/scene/Component.h"
#include "game/framework/base/Callback.h"

namespace engine {
class Image;
}

namespace duskvale {

// The sliding switch of the settings. Its knob hangs on the left edge by its own left edge.
class OnOff : public engine::Component, public engine::TouchTarget {
  public:
    engine::Ref<engine::Image> off, on;  // the pictures of both states, one above the other
    engine::Ref<engine::Object> layer;   // the knob
    Callback OnValueChange;              // after a tap
    bool state = false;

    // At once, without telling anybody.
    void SetState(bool value);

    void Describe(engine::Fields& fields) override;
    void OnCreate() override { SetState(state); }
    void OnPointerClick(const engine::Pointer&) override;

  private:
    float KnobX() const;
};

}  // namespace duskvale
