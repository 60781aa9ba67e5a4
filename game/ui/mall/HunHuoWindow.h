#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/framework/window/Window.h"
#include "game/ui/ads/AdManager.h"

namespace duskvale {

class UIButton;

// The player's stamina: when the next point comes back, and how to have more of it at once.
class HunHuoWindow : public Window {
  public:
    static inline const UICfg info{.name = "HunHuoWindow",
                                   .path = "hunHuoWindow",
                                   .layer = 3,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void Refresh();
    void ShowOffer();
    void WatchAd();

    engine::Ref<engine::Image> icon, border, priceIcon;
    engine::Ref<engine::Text> heading, description, count, recover, freeText, freeCount, cooldown, buyCount, price;
    engine::Ref<UIButton> closeBtn, freeBtn, buyBtn;
    AdData adData{};
};

}  // namespace duskvale
