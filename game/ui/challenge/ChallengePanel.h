#pragma once
#include <vector>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/data/config/DailyChallengeCfg.h"
#include "game/framework/time/DateTime.h"
#include "game/framework/window/Window.h"

namespace duskvale {

struct NetEventData;
class RewardItem;
class UIButton;

// Today's trial, which is the same for all players: what it asks, what it brings once a day, and the way into it.
class ChallengePanel : public Window {
  public:
    static inline const UICfg info{.name = "ChallengePanel",
                                   .path = "challengePanel",
                                   .layer = 2,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale,
                                   .resConfigs = Atlases({"tiaozhan_atlas"}),
                                   .showsCurrencies = true};

    // Opens it once it is known which trial is today's.
    static void Show();
    // The server's answer.
    static void ChallengeUpdate(const NetEventData& event);
    static void UpdateChallengeCfg(int id);
    static int GetNowChallengeId();
    // None while it is not known.
    static const DailyChallengeCfg* GetNowChallenge();
    static bool IsRewardDue();

    // When the last reward was won; no date for never.
    static inline DateTime challengeTime;

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void SetData();
    void RefreshHunhuo();
    void SetTime();
    void Play();

    engine::Ref<UIButton> closeButton, playButton;
    engine::Ref<engine::Image> bg;
    engine::Ref<engine::Text> textName, textRemark, textGoals, textCost, textTime;
    engine::Ref<engine::Object> rewardsBox;
    const DailyChallengeCfg* config = nullptr;
    int cost = 0;
    int currentFrame = 0;  // to the next look at the time
    int day = 0;           // for which it has asked
};

}  // namespace duskvale
