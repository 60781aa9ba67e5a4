#pragma once

namespace duskvale {

enum class EaseName {
    EaseInQuad,
    EaseOutQuad,
    EaseInOutQuad,
    EaseInCubic,
    EaseOutCubic,
    EaseInOutCubic,
    EaseInQuart,
    EaseOutQuart,
    EaseInOutQuart,
    EaseInQuint,
    EaseOutQuint,
    EaseInOutQuint,
    EaseInSine,
    EaseOutSine,
    EaseInOutSine,
    EaseInExpo,
    EaseOutExpo,
    EaseInOutExpo,
    EaseInCirc,
    EaseOutCirc,
    EaseInOutCirc,
    Linear,
    Spring,
    EaseInBounce,
    EaseOutBounce,
    EaseInOutBounce,
    EaseInBack,
    EaseOutBack,
    EaseInOutBack,
    EaseInElastic,
    EaseOutElastic,
    EaseInOutElastic,
};

// Easing curves for screens that move things by hand, frame by frame.
class GameEase {
  public:
    // From `start` to `end`, at the progress `value`. Only Linear and Spring keep the progress within 0 and 1.
    using Function = float (*)(float start, float end, float value);

    // Nothing for a value outside the enumeration.
    static Function GetEasingFunction(EaseName name);

    // The two that the game uses by name.
    static float Linear(float start, float end, float value);
    static float EaseOutCubic(float start, float end, float value);
};

}  // namespace duskvale
