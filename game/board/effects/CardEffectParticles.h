#pragma once
#include <string>
#include <vector>

#include "engine/base/Geometry.h"
#include "game/framework/time/CountDown.h"

namespace duskvale {

// Plays particle templates anywhere on the canvas, for the board and for all other screens. Each ends with its token;
// one whose template is missing ends at once.
class CardEffectParticles {
  public:
    static constexpr float usualSeconds = 2;
    static constexpr int usualLayer = 19, tailLayer = 99;

    // `layer` is the drawing order.
    static CountDown Play(const std::string& name, engine::Vec2 at, float seconds = usualSeconds,
                          int layer = usualLayer, float rotation = 0, float scale = 1);
    // Some tails can leave rings behind, too.
    static CountDown PlayTail(const std::string& name, engine::Vec2 from, engine::Vec2 to, float seconds,
                              float rotation = 0, bool hasRings = false);
    // Follows the points at one speed.
    static CountDown PlayTail(const std::string& name, const std::vector<engine::Vec2>& path, float seconds);
};

}  // namespace duskvale
