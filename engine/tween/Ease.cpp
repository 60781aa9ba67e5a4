#include <cmath>

#include "engine/tween/Tween.h"

namespace engine {
namespace {

constexpr float pi = 3.14159265f;
constexpr float overshoot = 1.70158f;  // goes 10% beyond the end

float BounceOut(float t) {
    constexpr float n = 7.5625f, d = 2.75f;
    if (t < 1 / d) return n * t * t;
    if (t < 2 / d) return t -= 1.5f / d, n * t * t + 0.75f;
    if (t < 2.5f / d) return t -= 2.25f / d, n * t * t + 0.9375f;
    return t -= 2.625f / d, n * t * t + 0.984375f;
}

// The "in" half of each family; the others are made from it by mirroring.
float In(Ease family, float t) {
    switch (family) {
        case Ease::InSine:
            return 1 - std::cos(t * pi / 2);
        case Ease::InQuad:
            return t * t;
        case Ease::InCubic:
            return t * t * t;
        case Ease::InQuart:
            return t * t * t * t;
        case Ease::InQuint:
            return t * t * t * t * t;
        case Ease::InCirc:
            return 1 - std::sqrt(1 - t * t);
        case Ease::InExpo:
            return t <= 0 ? 0 : std::exp2(10 * (t - 1));
        case Ease::InBack:
            return t * t * ((overshoot + 1) * t - overshoot);
        default:
            return t;
    }
}

}  // namespace

float Apply(Ease ease, float t) {
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    if (ease == Ease::Linear) return t;
    if (ease == Ease::OutElastic) return std::exp2(-10 * t) * std::sin((t * 10 - 0.75f) * 2 * pi / 3) + 1;
    if (ease == Ease::OutBounce) return BounceOut(t);

    int place = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    Ease family = static_cast<Ease>(static_cast<int>(Ease::InSine) + place / 3 * 3);
    switch (place % 3) {
        case 0:
            return In(family, t);
        case 1:
            return 1 - In(family, 1 - t);
        default:
            return t < 0.5f ? In(family, 2 * t) / 2 : 1 - In(family, 2 - 2 * t) / 2;
    }
}

}  // namespace engine
