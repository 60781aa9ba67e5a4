#pragma once
#include <map>
#include <utility>
#include <vector>

#include "game/data/config/ChapterCfg.h"
#include "game/framework/window/Window.h"
#include "game/protocol/records/ChapterDataVo.h"

namespace engine {
class Text;
}

namespace duskvale {

class ChapterBossItem;
class ChapterDifficultyBtn;
class UIButton;

// The story's map: a page for each chapter, with its bosses and difficulties. From here the player goes on to the
// choice of a role.
class ChapterSelectWindow : public Window {
  public:
    static inline const UICfg info{.name = "ChapterSelectWindow",
                                   .path = "chapterSelectWindow",
                                   .resConfigs = Atlases({"zhuxian_atlas", "cards_atlas"}),
                                   .showsCurrencies = true};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    using Difficulty = LevelDifficultyMode;

    void SetChapter(int chapterId, bool animate);
    void DoSwitch();
    void ResetView();
    void RefreshBtn();
    void RefreshDefaultNode();
    void ResetBossBtn();
    void ResetBossSelect();
    void ShowUnlocks();
    void ShowNightmareUnlock();
    // Any boss of that difficulty can be fought.
    bool IsOpen(Difficulty difficulty) const;
    int GetNowUnlockNodeNo() const;

    void ClickEnter();
    void ClickBossBtn(int nodeNo);
    void ClickNormal();
    void ClickHard();

    std::vector<const ChapterInfoCfg*> _allChapter;
    int _nowIndex = 0;
    const ChapterInfoCfg* _nowChapterCfg = nullptr;
    const ChapterNodeVo* _nowNode = nullptr;
    Difficulty _nowLevelDifficulty = Difficulty::Normal;
    std::shared_ptr<ChapterDataVo> _userChapter;

    engine::Ref<engine::Image> switchCover, switchBossCover, cover, bossCover;
    engine::Ref<engine::Text> cost, chapterName, nodeName, progress, lockText;
    engine::Ref<engine::Object> hunHuoGroup, levelSelect, comingSoon, bookFallEffect, page, switchPage;
    engine::Ref<UIButton> next, prev, enter, back, rewardBtn;
    engine::Ref<ChapterDifficultyBtn> normalBtn, hardBtn;
    std::vector<ChapterBossItem*> bossItems;  // these and the arrows between them live as long as this
    std::vector<engine::Image*> bossArrow;

    // True for what was open when it was last seen: bosses by chapter, difficulty and place, and Nightmares by chapter.
    // Who opens shows itself once.
    std::map<std::array<int, 3>, bool> _bossLockState;
    std::map<int, bool> nightmareState;
};

}  // namespace duskvale
