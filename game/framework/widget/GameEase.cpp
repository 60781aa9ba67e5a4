#include "game/framework/widget/GameEase.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>

namespace duskvale {
namespace {

constexpr float pi = std::numbers::pi_v<float>;

// A shape goes from 0 to 1 with its progress.
using Shape = float (*)(float t);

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
template <Shape in>
float Out(float t) {
    return 1 - in(1 - t);
}
template <Shape in>
float InOut(float t) {
    return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

template <Shape shape>
float Between(float start, float end, float value) {
    return start + (end - start) * shape(value);
}

constexpr GameEase::Function functions[] = {
    Between<Power<2>>,     Between<Out<Power<2>>>,    Between<InOut<Power<2>>>,
    Between<Power<3>>,     Between<Out<Power<3>>>,    Between<InOut<Power<3>>>,
    Between<Power<4>>,     Between<Out<Power<4>>>,    Between<InOut<Power<4>>>,
    Between<Power<5>>,     Between<Out<Power<5>>>,    Between<InOut<Power<5>>>,
    Between<Sine>,         Between<Out<Sine>>,        Between<InOut<Sine>>,
    Between<Expo>,         Between<Out<Expo>>,        Between<InOut<Expo>>,
    Between<Circ>,         Between<Out<Circ>>,        Between<InOut<Circ>>,
    Between<Straight>,     Between<Springy>,          Between<Bounce>,
    Between<Out<Bounce>>,  Between<InOut<Bounce>>,    Between<Back>,
    Between<Out<Back>>,    Between<InOut<WiderBack>>, Between<Elastic>,
    Between<Out<Elastic>>, Between<InOut<Elastic>>,
};

}  // namespace

GameEase::Function GameEase::GetEasingFunction(EaseName name) {
    auto index = static_cast<std::size_t>(name);
    return index < std::size(functions) ? functions[index] : nullptr;
}

float GameEase::Linear(float start, float end, float value) {
    return Between<Straight>(start, end, value);
}

float GameEase::EaseOutCubic(float start, float end, float value) {
    return Between<Out<Power<3>>>(start, end, value);
}

}  // namespace duskvale
