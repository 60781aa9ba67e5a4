#pragma once
#include <functional>

#include "engine/input/Input.h"
#include "engine/scene/Component.h"

namespace engine {

// A value that is pulled between two ends, from left to right. `fill` grows with it and `handle` stands at its place;
// both should hang on the object or on an area that spans it.
class Slider : public Component, public TouchTarget {
  public:
    Ref<Object> fill, handle;  // either may be missing
    float least = 0, most = 1;
    bool whole = false;  // whole numbers only
    bool locked = false;
    std::function<void(float)> onChange;

    float value() const { return value_; }
    void SetValue(float value, bool notify = true);

    void Describe(Fields& fields) override;
    void OnLoaded() override { SetValue(value_, false); }
    void OnPointerDown(const Pointer& pointer) override { Follow(pointer); }
    bool TakesDrag(Vec2) const override { return !locked; }
    void OnPointerDrag(const Pointer& pointer) override { Follow(pointer); }

  private:
    void Follow(const Pointer& pointer);
    float value_ = 0;
};

}  // namespace engine
