#pragma once
#include <cstdint>

#include "engine/scene/Component.h"

namespace engine {
class Image;
}

namespace duskvale {

// A stone tablet that nobody mentions: who taps it quickly enough makes it glow, which is an achievement.
class ShiBanBtn : public engine::Component {
  public:
    void SetLight(float value);  // from 0 to 1

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void Tap();

    std::int64_t lastClick = 0;  // monotonic milliseconds
    float _na = 0;               // its light
    engine::Ref<engine::Image> image;
};

}  // namespace duskvale
