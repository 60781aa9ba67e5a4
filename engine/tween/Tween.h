#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

namespace engine {

class Object;
class Graphic;
struct Material;

enum class Ease {
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InSine,
    OutSine,
    InOutSine,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    Linear,
    Spring,
    InBounce,
    OutBounce,
    InOutBounce,
    InBack,
    OutBack,
    InOutBack,
    InElastic,
    OutElastic,
    InOutElastic,
    Count,
    Default = OutQuad,
};
// The eased progress. From 0 to 1, whatever the curve does between.
float Apply(Ease ease, float t);
// The same curve without limits: only Linear and Spring keep `t` within 0 and 1.
float Extend(Ease ease, float t);

// A running tween, by value. Once it has ended or been stopped, every call does nothing.
class Tween {
  public:
    Tween() = default;
    Tween& SetEase(Ease ease);
    Tween& SetDelay(float seconds);
    Tween& SetLoops(int times, bool pingPong = false);  // -1: endless
    Tween& OnEnd(std::function<void()> done);           // also after Finish(), not after Kill()
    bool IsRunning() const;                             // also while it waits for its delay
    float Duration() const;                             // of one run, without the delay; 0 once it has ended
    void Pause(bool paused = true);
    void Kill();    // stops where it is; a shake puts its target back
    void Finish();  // jumps to its end and runs OnEnd

  private:
    friend class Tweens;
    Tween(const Tracked& pool, uint32_t index, uint32_t generation);
    struct Entry;
    Entry* Find() const;

    Ref<Tracked> pool_;
    uint32_t index_ = 0, generation_ = 0;
};

// All tweens. A tween whose target is destroyed ends silently. Of two tweens that move the same thing, the later wins.
class Tweens {
  public:
    Tweens();
    ~Tweens();

    // The general form: `apply` gets the eased progress from 0 to 1 (beyond both for back and elastic).
    // Start values are taken at the call, also where a delay follows.
    Tween Run(const Tracked& target, float seconds, std::function<void(float)> apply);
    Tween Wait(const Tracked& target, float seconds);  // moves nothing: for its OnEnd

    Tween Move(Object& object, Vec2 localPosition, float seconds);
    Tween MoveX(Object& object, float x, float seconds);  // MoveX and MoveY of one object go side by side
    Tween MoveY(Object& object, float y, float seconds);
    Tween MoveWorld(Object& object, Vec2 worldPosition, float seconds);
    Tween MoveAnchored(Object& object, Vec2 position, float seconds);
    // Straight from point to point, at one speed.
    Tween MoveAlong(Object& object, std::vector<Vec2> localPoints, float seconds);
    Tween Scale(Object& object, Vec2 scale, float seconds);
    Tween Scale(Object& object, float scale, float seconds) { return Scale(object, Vec2{scale, scale}, seconds); }
    Tween Resize(Object& object, Vec2 size, float seconds);
    Tween Rotate(Object& object, float degrees, float seconds, bool shortestWay = false);
    Tween Fade(Object& object, float alpha, float seconds);
    Tween Fade(Graphic& graphic, float alpha, float seconds);
    Tween Tint(Graphic& graphic, Color color, float seconds);
    // A number of the graphic's own material, such as how far it has burnt. From 0, where it has no such value yet.
    Tween MaterialValue(Graphic& graphic, std::string property, float value, float seconds);
    // The same for a material that several graphics share; ends with the last of them.
    Tween MaterialValue(const std::shared_ptr<Material>& material, std::string property, float value, float seconds);

    // Shakes end where the object would be without them. `strength` is in the object's own units, `vibrato` the number
    // of swings a second, `randomness` how many degrees each swing of a position may stray to either side.
    Tween ShakePosition(Object& object, float seconds, Vec2 strength, int vibrato = 10, float randomness = 90,
                        bool fadeOut = true);
    Tween ShakeRotation(Object& object, float seconds, float degrees, int vibrato = 10, float randomness = 90,
                        bool fadeOut = true);
    Tween ShakeScale(Object& object, float seconds, float strength, int vibrato = 10, float randomness = 90,
                     bool fadeOut = true);
    Tween Jump(Object& object, Vec2 localPosition, float height, int jumps, float seconds);

    void Stop(const Tracked& target, bool finish = false);  // all tweens of one target
    void Stop(const Material& material, bool finish = false);
    void Frame(float seconds);
    int running() const;

  private:
    struct Pool;
    friend class Tween;
    std::unique_ptr<Pool> pool_;
};

}  // namespace engine
