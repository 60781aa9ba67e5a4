#pragma once
#include "engine/input/Input.h"
#include "engine/scene/Component.h"
#include "game/board/Handle.h"

namespace duskvale {

// Put on whatever lies over the board: a press on it, or on something below it, is none of the board.
class MapMask : public engine::Component, public engine::TouchTarget {
  public:
    void OnPressInside(const engine::Pointer&) override { Handle::Cancel(); }
};

}  // namespace duskvale
