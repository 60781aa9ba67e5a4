#pragma once
#include "engine/draw/Text.h"
#include "game/framework/sound/SoundManager.h"
#include "game/framework/window/Window.h"

namespace duskvale {

class PvpMatchingPanel;
class PvpMatchSuccessPanel;
class PvpTierView;
class UIButton;

// The lobby of live matches: the player's standing, whom and what he plays with, and the search for an opponent.
class PvpWindow : public Window {
  public:
    static inline const UICfg info{.name = "PvpWindow",
                                   .path = "pvpWindow",
                                   .layer = 1,
                                   .resConfigs = Atlases({"pvp_window_atlas", "role_panel_atlas", "role_atlas"})};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void SetData();
    void ShowRole();
    void ShowDeck();
    void ShowFlames();
    void RefreshMatchButton();
    void Match();

    engine::Ref<UIButton> btnBack, btnMatch, btnRank, btnReport, btnExplanation, btnCardGroup, btnRoleSelect,
        btnLevelInfo, btnTest;
    engine::Ref<engine::Text> btnMatchText, matchTimeText, cardGroupName, roleName;
    engine::Ref<engine::Image> roleImage, roleBg, flameIcon;
    engine::Ref<engine::Object> cards;
    engine::Ref<PvpTierView> tier;
    engine::Ref<PvpMatchingPanel> matchingPanel;
    engine::Ref<PvpMatchSuccessPanel> matchSuccessPanel;
    SoundNode flameBg;
    int tick = 0;  // frames to the next look at the clock and the connection
};

}  // namespace duskvale
