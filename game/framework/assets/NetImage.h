#pragma once
#include <functional>
#include <string>

#include "engine/base/Geometry.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Component.h"

namespace engine {
class Image;
}

namespace duskvale {

// Shows a picture of the network in the image on its object. Each address is fetched once a run of the program.
class NetImage : public engine::Component {
  public:
    // Hears once of each LoadImage with an address, at once when the picture is there already. An address that is asked
    // for again while it loads is one with the first.
    std::function<void(bool isSuccess, NetImage& image)> onLoadComplete;
    engine::Vec2 nativeSize;  // of the picture shown, in pixels

    void LoadImage(const std::string& address);  // an empty one shows nothing

    void Describe(engine::Fields& fields) override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void Loading(bool on);
    void Completed(const std::string& address, const std::string* bytes);
    void Show(engine::SpritePtr sprite);
    void Report(bool isSuccess);

    engine::SpritePtr loadingSprite, loadError;  // either may be missing
    bool isLoading = false;
    std::string url;  // shown or being loaded; empty after a failure, so that it can be tried again
};

}  // namespace duskvale
