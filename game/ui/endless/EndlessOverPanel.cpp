/*
 * Shows the result of an endless run and celebrates a new record. OnOpen compares the run with the
 * stored best and fills the texts; after that the window's animation sets the pace, and its events
 * trigger the record effect and the fireworks.
 */
#include "game/ui/endless/EndlessOverPanel.h"

#include "engine/anim/Animator.h"
#include "engine/assets/Fields.h"
#include "game/data/config/ChapterCfg.h"
#include "game/data/stores/ChapterData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/modes/EndLessMapData.h"
#include "game/ui/rank/RankManager.h"

namespace duskvale {

void EndlessOverPanel::Describe(engine::Fields& fields) {
    fields("avatar", avatar)("floorText", floorText)("maxText", maxText)("stepText", stepText);
    fields("continueTips", continueTips)("breakImg", breakImg);
}

void EndlessOverPanel::OnOpen() {
    const EndLessMapData& run = *EndLessMapData::Instance();
    // Before the server has heard of this run.
    const int best = ChapterData::Instance->GetEndlessStat(run.chapterId, run.nodeNo).first;
    ResultWindow::OnOpen();
    // A tie is no record: with a best of 40, a run of 40 steps gives false and one of 41 gives
    // true.
    _isMax = best < run.stepCount;
    if (_isMax) RankManager::SetRankOld(RankManager::EndlessKey(run.chapterId));
    // Its scores are those of the week.
    RankManager::SetRankOld(static_cast<int>(RankType::Endless));
    // Null for an unknown chapter, which leaves the floor text empty.
    const ChapterInfoCfg* chapter = ChapterCfgManager::GetChapterInfo(run.chapterId);
    const std::string ceng = std::to_string(ChapterCfgManager::EndlessCeng(run.chapterId, run.nodeNo));
    floorText->SetText(chapter ? chapter->name + " · 第" + ceng + "层" : "");
    stepText->SetText(std::to_string(run.stepCount));
    maxText->SetText(std::to_string(best));
    avatar->sprite = RM::GetSprite(RoleCard::Me->Pic() + "_L");
    breakImg->SetActive(false);
    auto& animator = *window->Get<engine::Animator>();
    // Set before Play, so that no event of the animation is missed.
    animator.onEvent = [this](const std::string& operation, int) {
        if (operation == "ShowBreakMaxEffect") ShowBreakMaxEffect();
        if (operation == "FireworkSound") PlaySound(SoundConfig::Effect::fireworks);
    };
    animator.Play("windowShowEndless");
}

void EndlessOverPanel::ShowBreakMaxEffect() {
    // The animation sends its event by name without regard to the result, so the record is checked
    // here.
    if (!_isMax) return;
    breakImg->SetActive(true);
    breakImg->SetScale(2);
    Tweens().Scale(*breakImg, 1, 0.3f).SetEase(engine::Ease::OutElastic);
    PlaySound(SoundConfig::Effect::cheer);
    PlaySound(SoundConfig::Effect::niceWork);
}

bool EndlessOverPanel::CanLeave() const {
    constexpr float readable = 0.2f;
    // Ties leaving to the fade of the tip: at an alpha of 0.1 the window stays, from 0.2 on it may
    // go.
    return continueTips->object().alpha() >= readable;
}

}  // namespace duskvale
