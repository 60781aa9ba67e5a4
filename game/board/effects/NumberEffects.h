#pragma once
#include "engine/base/Geometry.h"
#include "game/rules/Fwd.h"
#include "game/rules/border/Effects.h"

namespace duskvale {

// Numbers that come in bursts rise one after another, so that each can be read.
class NumberEffects {
  public:
    static void PlayPlayerNumber(const ViewPtr& view, int value, NumberStyle style, float scale = 1);
    // How far from its place the next number rises: below those that can still be read there.
    static engine::Vec2 NextRow(const Spot& place);
};

}  // namespace duskvale
