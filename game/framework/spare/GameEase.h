#pragma once

namespace duskvale {

// clang-format off
#define DUSKVALE_EASES(_) \
    _(EaseInQuad) _(EaseOutQuad) _(EaseInOutQuad) \
    _(EaseInCubic) _(EaseOutCubic) _(EaseInOutCubic) \
    _(EaseInQuart) _(EaseOutQuart) _(EaseInOutQuart) \
    _(EaseInQuint) _(EaseOutQuint) _(EaseInOutQuint) \
    _(EaseInSine) _(EaseOutSine) _(EaseInOutSine) \
    _(EaseInExpo) _(EaseOutExpo) _(EaseInOutExpo) \
    _(EaseInCirc) _(EaseOutCirc) _(EaseInOutCirc) \
    _(Linear) _(Spring) \
    _(EaseInBounce) _(EaseOutBounce) _(EaseInOutBounce) \
    _(EaseInBack) _(EaseOutBack) _(EaseInOutBack) \
    _(EaseInElastic) _(EaseOutElastic) _(EaseInOutElastic)
// clang-format on

enum class EaseName {
#define DUSKVALE_NAME(name) name,
    DUSKVALE_EASES(DUSKVALE_NAME)
#undef DUSKVALE_NAME
};

// The curves of the tweens, for screens that move things by hand, frame by frame. Each is a function of its name, such
// as GameEase::EaseOutCubic(0, 13, 0.5f): from `start` to `end`, at the progress `value`. Only Linear and Spring keep
// the progress within 0 and 1. With a D behind its name it tells how fast the result changes with the progress.
class GameEase {
  public:
    using Function = float (*)(float start, float end, float value);

#define DUSKVALE_CURVE(name)                                \
    static float name(float start, float end, float value); \
    static float name##D(float start, float end, float value);
    DUSKVALE_EASES(DUSKVALE_CURVE)
#undef DUSKVALE_CURVE

    // Nothing for a value outside the enumeration.
    static Function GetEasingFunction(EaseName name);
    static Function GetEasingFunctionDerivative(EaseName name);
};

}  // namespace duskvale
