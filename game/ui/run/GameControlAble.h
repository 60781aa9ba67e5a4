#pragma once
#include "engine/input/Input.h"
#include "engine/scene/Component.h"

namespace duskvale {

// Brings presses on a card of the hand to the run's window, which knows whether the hand may take them.
class GameControlAble : public engine::Component, public engine::TouchTarget {
  public:
    void OnPointerDown(const engine::Pointer& pointer) override;
    void OnPointerUp(const engine::Pointer& pointer) override;
};

}  // namespace duskvale
