#pragma once
#include "engine/tween/Tween.h"
#include "game/rules/border/Effects.h"

namespace engine {
class Object;
}

namespace duskvale {

// How cards come and go, on the board and everywhere else.
class CardDisplayUtils {
  public:
    static constexpr float Duration = 0.25f;

    // Moves the content of a card, which rests at the middle of its parent. Slides begin or end `step` beside it. The
    // returned tween is the one to wait for; for the type None there is only a fade, and it is that.
    static engine::Tween Show(CardDisplayType type, engine::Object& content, float delay, float step = 50);
    static engine::Tween Hide(CardDisplayType type, engine::Object& content, float delay, float step = 50);
    static void Reset(engine::Object& content);
};

}  // namespace duskvale
