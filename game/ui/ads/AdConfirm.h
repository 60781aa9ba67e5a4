#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/framework/window/Window.h"
#include "game/net/ads/IAdObject.h"

namespace duskvale {

class UIButton;

// Where the platform has no advertisements, this window takes their place: a plain picture of the game's own, which has
// earned its reward when the time is over.
class AdConfirm : public Window {
  public:
    static inline const UICfg info{.name = "AdConfirm",
                                   .path = "adConfirm",
                                   .layer = 3,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .resConfigs = Atlases({"ad_atlas"})};

    void Show(const std::string& slot);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void Leave();

    engine::Ref<engine::Image> picture;
    engine::Ref<engine::Text> headline, line, countdown;
    engine::Ref<engine::Object> progress;
    engine::Ref<UIButton> closeAdBtn;
    std::string slotId;
    float secondsLeft = 0;
    int next = 0;  // picture
};

// An advertisement that AdConfirm shows.
class AdObject : public IAdObject {
  public:
    bool IsValid() const override { return true; }
    std::string GetSlotId() const override { return slotId; }
    std::string GetAdnName() const override { return "local_"; }
    double GetEcpm() const override { return 0; }
    void Show() override;
    void LoadAd(const std::string& slot) override;

  private:
    std::string slotId;
};

}  // namespace duskvale
