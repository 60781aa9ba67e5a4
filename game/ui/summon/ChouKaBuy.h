#pragma once
#include "game/framework/window/Window.h"

namespace engine {
class Text;
}

namespace duskvale {

class UIButton;

// A price, and what it was before it was reduced.
class DiamondCost : public engine::Component {
  public:
    // `n` below 0: not reduced.
    void SetPrices(int o, int n);

    void Describe(engine::Fields& fields) override;

  private:
    engine::Ref<engine::Text> originPrice, nowPrice;
    engine::Ref<engine::Object> delImg;
};

// Sells summoning tickets.
class ChouKaBuy : public Window {
  public:
    static inline const UICfg info{.name = "ChouKaBuy",
                                   .path = "choukaBuy",
                                   .layer = 2,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale,
                                   .resConfigs = Atlases({"chouka_atlas"})};

    void Refresh();

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    void ClickOne();
    void ClickFive();

    engine::Ref<UIButton> oneBtn, fiveBtn, closeBtn;
    engine::Ref<engine::Text> oneText, fiveText;
    engine::Ref<DiamondCost> oneCost, fiveCost;
};

}  // namespace duskvale
