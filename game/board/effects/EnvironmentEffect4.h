#pragma once
#include "engine/scene/Component.h"

namespace duskvale {

// Now and then a cold gust drives snow across the screen, while its landscape is shown.
class EnvironmentEffect4 : public engine::Component {
  public:
    void OnCreate() override { Schedule(); }
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void Schedule();

    // Frames until the next gust, and since the last.
    int _effectTick = 0;
    int _currentTick = 0;
};

}  // namespace duskvale
