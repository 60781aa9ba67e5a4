#pragma once
#include <functional>

#include "engine/tween/Tween.h"
#include "game/framework/time/CountDown.h"

namespace duskvale {

// A token for a movement. Runs `then` and ends when the movement does, however that may be: one that was stopped, or
// whose object has gone, ends it in the next frame, so that no turn waits for ever.
CountDown Ending(engine::Tween tween, std::function<void()> then = {});

// Ends after that time, together with an object that lives at least as long.
CountDown After(engine::Object& object, float seconds, std::function<void()> then = {});

}  // namespace duskvale
