#pragma once

#include "engine/draw/Text.h"
#include "game/framework/window/Window.h"

namespace duskvale {

class PvpTierView;
struct UserPvpInfo;

// How a match has ended, and what it has changed in the player's standing.
class PvpResultWindow : public Window {
  public:
    static inline const UICfg info{
        .name = "PvpResultWindow", .path = "pvpResultWindow", .layer = 2, .resConfigs = Atlases({"pvp_window_atlas"})};

    // Once for the game: from then on it knows of every end.
    static void Init();
    static void Show(bool isWon);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;

  private:
    void SetData(bool isWon);
    void ShowStars(const UserPvpInfo& now, const UserPvpInfo* before);
    void ShowStreak(const UserPvpInfo& now);
    void ShowExp(const UserPvpInfo& now, const UserPvpInfo* before);
    void ShowEffect(bool isWon);
    void Leave();

    engine::Ref<engine::Object> winEffectBox, loseEffectBox, resultWin, resultLose, panelEffectBox, StreakBox, expBox,
        expSlider;
    engine::Ref<engine::Text> levelStarUpdateText, StreakText, expUpdateText, reason;
    engine::Ref<PvpTierView> tier;
};

}  // namespace duskvale
