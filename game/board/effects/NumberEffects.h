#pragma once
#include "game/rules/Fwd.h"
#include "game/rules/border/Effects.h"

namespace duskvale {

// Numbers that come in bursts rise one after another, so that each can be read.
class NumberEffects {
  public:
    static void PlayPlayerNumber(const ViewPtr& view, int value, NumberStyle style, float scale = 1);
};

}  // namespace duskvale
