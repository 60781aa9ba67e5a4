#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/framework/window/Window.h"
#include "game/ui/ads/AdManager.h"

namespace duskvale {

class UIButton;

// Offers some goods for an advertisement.
class AdWindow : public Window {
  public:
    static inline const UICfg info{.name = "AdWindow",
                                   .path = "AdWindow",
                                   .layer = 3,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale};

    static void Open(AdType type);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void Refresh();

    engine::Ref<engine::Image> icon, border;
    engine::Ref<engine::Text> goodsName, description, timeText;
    engine::Ref<UIButton> closeBtn, getBtn;
    AdType type{};
    AdData adData{};
};

}  // namespace duskvale
