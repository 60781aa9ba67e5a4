#pragma once

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/framework/window/Window.h"

namespace duskvale {

class PvpTierView;
class UIButton;

// The player's standing in matches in full: his numbers, the best tier that he has had, and the cards he plays most.
class PvpLevelInfoWindow : public Window {
  public:
    static inline const UICfg info{.name = "PvpLevelInfoWindow",
                                   .path = "pvpLevelInfoWindow",
                                   .layer = 2,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale,
                                   .resConfigs = Atlases({"pvp_window_atlas"})};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    void SetData();

    engine::Ref<UIButton> btnClose;
    engine::Ref<PvpTierView> tier;
    engine::Ref<engine::Object> levelMaxInfoBox, popularCardListBox, noCards;
    engine::Ref<engine::Image> levelMaxStarImage;
    engine::Ref<engine::Text> levelMaxStarText, levelMaxTierName;
};

}  // namespace duskvale
