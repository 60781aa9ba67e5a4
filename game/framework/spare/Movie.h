#pragma once
#include <vector>

#include "engine/draw/Sprite.h"
#include "engine/scene/Component.h"
#include "game/framework/base/Callback.h"

namespace engine {
class Animator;
class Image;
}  // namespace engine

namespace duskvale {

// Hands the events of the animator beside it to whoever waits for them.
class Movie : public engine::Component {
  public:
    Callback OnComplete, OnFrame1, OnFrame2, OnFrame3;
    engine::Ref<Movie> other;

    void Play();  // from the beginning
    void Stop();
    void StopOther();

    void Describe(engine::Fields& fields) override;
    void OnCreate() override;

  private:
    engine::Animator* _self = nullptr;  // lives as long as this
};

// Shows sprites one after the other. Without Play it counts as playing since the engine's start.
class FrameMovie : public engine::Component {
  public:
    std::vector<engine::SpritePtr> frames;
    engine::Ref<engine::Image> canvas;  // none: the one on the same object
    float frameTime = 0;                // seconds for all frames
    bool loop = false;
    Callback onComplete;  // as soon as the last frame is reached, where it does not loop
    bool isPlay = true;

    void Play();

    void Describe(engine::Fields& fields) override;
    void OnCreate() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void Show(size_t frame);
    double _startTime = 0;  // of the engine
    float _interval = 0.015f;
};

// Turns its object by some degrees, sixty times a second.
class effectRotation : public engine::Component {
  public:
    float zRotation = 0;

    void clickOn() { isOn = true; }
    void clickOff() { isOn = false; }

    void Describe(engine::Fields& fields) override;
    void OnEnable() override { isOn = true; }
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    bool isOn = true;
};

}  // namespace duskvale
