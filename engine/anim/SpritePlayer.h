#pragma once
#include <functional>
#include <vector>

#include "engine/draw/Sprite.h"
#include "engine/scene/Component.h"

namespace engine {

// Shows one sprite after the other on the image beside it, from the first whenever its object becomes active.
class SpritePlayer : public Component {
  public:
    std::vector<SpritePtr> frames;
    float rate = 12;  // a second
    bool loop = true;
    std::function<void()> onEnd;  // after the last frame, where it does not loop

    void Play();
    void Describe(Fields& fields) override;
    void OnEnable() override { Play(); }
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void Show(size_t frame);
    float time_ = 0;
    bool playing_ = false;
};

}  // namespace engine
