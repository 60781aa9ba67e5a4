#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>

#include "engine/tween/Tween.h"

namespace engine {
namespace {

constexpr float pi = std::numbers::pi_v<float>;

using Curve = float (*)(float t);

template <int power>
float Power(float t) {
    float result = t;
    for (int i = 1; i < power; ++i) result *= t;
    return result;
}
float Sine(float t) {
    return 1 - std::cos(t * pi / 2);
}
float Expo(float t) {
    return std::exp2(10 * (t - 1));
}
float Circ(float t) {
    return 1 - std::sqrt(1 - t * t);
}
// First goes back by 10%.
float Back(float t) {
    return t * t * (2.70158f * t - 1.70158f);
}
float WiderBack(float t) {
    return t * t * (3.5949094f * t - 2.5949094f);
}
float Elastic(float t) {
    if (t == 0 || t == 1) return t;
    return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - 0.075f) * 2 * pi / 0.3f);
}
float Bounce(float t) {
    // Read from its end: four hops, each lower than the one before.
    t = 1 - t;
    if (t < 1 / 2.75f) return 1 - 7.5625f * t * t;
    if (t < 2 / 2.75f) return 1 - (7.5625f * Power<2>(t - 1.5f / 2.75f) + 0.75f);
    if (t < 2.5f / 2.75f) return 1 - (7.5625f * Power<2>(t - 2.25f / 2.75f) + 0.9375f);
    return 1 - (7.5625f * Power<2>(t - 2.625f / 2.75f) + 0.984375f);
}
float Straight(float t) {
    return std::clamp(t, 0.0f, 1.0f);
}
float Springy(float t) {
    t = Straight(t);
    return (std::sin(pi * t * (0.2f + 2.5f * t * t * t)) * std::pow(1 - t, 2.2f) + t) * (1 + 1.2f * (1 - t));
}

// The way out is the way in, backwards; in-out is half of each.
template <Curve in>
float Out(float t) {
    return 1 - in(1 - t);
}
template <Curve in>
float InOut(float t) {
    return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

constexpr Curve curves[] = {
    Power<2>, Out<Power<2>>, InOut<Power<2>>,   // Quad
    Power<3>, Out<Power<3>>, InOut<Power<3>>,   // Cubic
    Power<4>, Out<Power<4>>, InOut<Power<4>>,   // Quart
    Power<5>, Out<Power<5>>, InOut<Power<5>>,   // Quint
    Sine,     Out<Sine>,     InOut<Sine>,       //
    Expo,     Out<Expo>,     InOut<Expo>,       //
    Circ,     Out<Circ>,     InOut<Circ>,       //
    Straight, Springy,                          // Linear and Spring
    Bounce,   Out<Bounce>,   InOut<Bounce>,     //
    Back,     Out<Back>,     InOut<WiderBack>,  //
    Elastic,  Out<Elastic>,  InOut<Elastic>,
};
static_assert(std::size(curves) == static_cast<size_t>(Ease::Count));

}  // namespace

float Extend(Ease ease, float t) {
    return curves[static_cast<size_t>(ease)](t);
}

float Apply(Ease ease, float t) {
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    return Extend(ease, t);
}

}  // namespace engine
