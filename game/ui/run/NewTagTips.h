#pragma once
#include <string>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"

namespace duskvale {

class BaseTag;

// Toasts at the left edge for tags that the player meets for the first time. They come one after another and push the
// older ones up.
class NewTagTips : public engine::Component {
  public:
    static void AddTip(const BaseTag& tag);

    void Describe(engine::Fields& fields) override;
    void OnDestroy() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    static void Update();
    static void Show(const std::string& picture, const std::string& tagName);
    void Leave();

    engine::Ref<engine::Image> pic;
    engine::Ref<engine::Text> showName;
    engine::Tween yMoveTween;
    // Seconds until it goes.
    float left = 0;
};

}  // namespace duskvale
