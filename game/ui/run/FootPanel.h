#pragma once
#include "game/framework/widget/SpriteText.h"
#include "game/framework/widget/UIButton.h"
#include "game/ui/run/RolePanel.h"
#include "game/ui/run/TimeProBar.h"

namespace duskvale {

struct Mode;

// The player's own panel along the lower edge, with what only he must know: experience, coins, and what the mode
// counts.
class FootPanel : public RolePanel {
  public:
    void Init(const RolePtr& role) override;
    void SetType(const Mode& mode);
    void ShowHp() override;
    // In a match: whose turn it is, and how much of it is left.
    void OnTurnChange(const RolePtr& role);
    TimeProBar& timer() { return *turnTime; }
    // Of an endless run: how near the next buff is, and that it has come.
    void SetEnergy(int energy, int max);
    void SetEnergyMaxEffect();
    // A guide speaks of the step counter: it comes to the middle of the screen, and goes back.
    CountDown SetStepGuide();
    CountDown StepGuideAnimation();

    void Describe(engine::Fields& fields) override;
    void OnCreate() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void SetStep(bool isAnimate);
    void ShowCoins();
    void ShowExp();
    void TellAboutSteps();
    CountDown MoveSteps(engine::Vec2 way, float scale, float seconds);

    engine::Ref<engine::Text> coinText, roleLvText, nameTxt;
    engine::Ref<engine::Object> expBar, shalou, shuxing, stepEnergyBox, stepPlace, playbackMark;
    engine::Ref<engine::Image> stepEnergyEffect, stepEnergyMaxEffect;
    engine::Ref<UIButton> stepBtn, hcBoxBtn, hpBtn;
    engine::Ref<engine::Object> meTurn, opTurn;
    engine::Ref<TimeProBar> turnTime;
    engine::Ref<SpriteText> stepText;
    engine::Vec2 stepHome;
    int _baseExp = 0;
    int _maxExp = 0;  // for the next level; 0 when there is none
};

}  // namespace duskvale
