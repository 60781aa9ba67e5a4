#pragma once
#include "game/framework/widget/Shortcuts.h"

namespace duskvale {

class ScreenUtil {
  public:
    // A jolt of a layer or of the whole board. However many come together, it ends where it began.
    static void Shake(engine::Object& object, float seconds, float strength, int vibrato = 30) {
        Tweens().ShakePosition(object, seconds, {strength, strength}, vibrato);
    }
};

}  // namespace duskvale
