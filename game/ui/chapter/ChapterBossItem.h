#pragma once
#include "engine/draw/Image.h"
#include "engine/scene/Component.h"
#include "game/data/config/Enums.h"
#include "game/framework/time/CountDown.h"

namespace duskvale {

struct ChapterNodeVo;

// A boss on a chapter's path: locked, open, or beaten with a chest that waits to be taken.
class ChapterBossItem : public engine::Component {
  public:
    void SetData(const ChapterNodeVo& node, LevelDifficultyMode difficulty);
    void SetSelected(bool selected);
    // The lock shakes off. Ends with it.
    CountDown DoUnlockAnimation();
    // Takes the reward of a beaten boss, or tells what beating this one brings.
    void ClickReward();

    const ChapterNodeVo* Node() const { return nodeVo; }
    bool IsUnlock() const { return isUnlock; }

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void SetLock();
    void SetUnlock();
    void Bounce();

    engine::Ref<engine::Image> bossPic, lockPic;
    engine::Ref<engine::Object> rewardObj;
    const ChapterNodeVo* nodeVo = nullptr;
    LevelDifficultyMode _levelDifficulty = LevelDifficultyMode::Normal;
    bool isUnlock = false;
    bool canReward = false;
    bool inRewardAnimation = false;
    float nextAnimation = 0;  // seconds until the chest bounces again
};

}  // namespace duskvale
