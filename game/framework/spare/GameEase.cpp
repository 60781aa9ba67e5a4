#include "game/framework/spare/GameEase.h"

#include <iterator>

#include "engine/tween/Tween.h"

namespace duskvale {
namespace {

// Both number the curves alike.
constexpr engine::Ease EaseOf(EaseName name) {
    return static_cast<engine::Ease>(name);
}
static_assert(EaseOf(EaseName::Linear) == engine::Ease::Linear);
static_assert(EaseOf(EaseName::EaseInOutElastic) == engine::Ease::InOutElastic);

float Slope(engine::Ease ease, float value) {
    constexpr float step = 1.0f / 512;
    return (engine::Extend(ease, value + step) - engine::Extend(ease, value - step)) / (2 * step);
}

}  // namespace

#define DUSKVALE_CURVE(name)                                                  \
    float GameEase::name(float start, float end, float value) {               \
        return start + (end - start) * Extend(EaseOf(EaseName::name), value); \
    }                                                                         \
    float GameEase::name##D(float start, float end, float value) {            \
        return (end - start) * Slope(EaseOf(EaseName::name), value);          \
    }
DUSKVALE_EASES(DUSKVALE_CURVE)

GameEase::Function GameEase::GetEasingFunction(EaseName name) {
#define DUSKVALE_FUNCTION(name) GameEase::name,
    static constexpr Function functions[] = {DUSKVALE_EASES(DUSKVALE_FUNCTION)};
    const auto index = static_cast<std::size_t>(name);
    return index < std::size(functions) ? functions[index] : nullptr;
}

GameEase::Function GameEase::GetEasingFunctionDerivative(EaseName name) {
#define DUSKVALE_DERIVATIVE(name) GameEase::name##D,
    static constexpr Function functions[] = {DUSKVALE_EASES(DUSKVALE_DERIVATIVE)};
    const auto index = static_cast<std::size_t>(name);
    return index < std::size(functions) ? functions[index] : nullptr;
}

}  // namespace duskvale
