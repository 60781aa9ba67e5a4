#include "game/ui/chapter/ChapterBossItem.h"

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Fields.h"
#include "game/data/config/ChapterCfg.h"
#include "game/data/stores/ChapterData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/ui/chapter/ChapterNodeRewardPanel.h"

namespace duskvale {

using engine::Ease;

namespace {

constexpr float betweenBounces = 1;

}  // namespace

void ChapterBossItem::Describe(engine::Fields& fields) {
    fields("bossPic", bossPic)("lockPic", lockPic)("rewardObj", rewardObj);
}

void ChapterBossItem::OnLoaded() {
    Extends::AddClick(*rewardObj, [this] { ClickReward(); });
}

void ChapterBossItem::SetData(const ChapterNodeVo& node, LevelDifficultyMode difficulty) {
    nodeVo = &node;
    _levelDifficulty = difficulty;
    isUnlock = ChapterData::Instance->ChapterNodeLockState(node.chapterId, node.no, difficulty);
    canReward = false;
    SetSelected(false);
    if (isUnlock)
        SetUnlock();
    else
        SetLock();
}

void ChapterBossItem::SetSelected(bool selected) {
    bossPic->sprite = RM::GetSprite(nodeVo->GetIconRes(_levelDifficulty, selected));
    bossPic->object().SetScale(selected ? 1.1f : 1);
}

void ChapterBossItem::SetLock() {
    // Brighter than other grey things: so small a face must still be recognised.
    bossPic->material = engine::Engine::Get().assets().FindMaterial("shaders/materials/lockedMedal");
    lockPic->object().SetActive(true);
    lockPic->color.a = 1;
    rewardObj->SetActive(false);
}

void ChapterBossItem::SetUnlock() {
    bossPic->material = nullptr;
    lockPic->object().SetActive(false);
    const auto chapter = ChapterData::Instance->GetUserChapter(nodeVo->chapterId);
    const bool isCleared = _levelDifficulty < chapter->unlockMode ||
                           (_levelDifficulty == chapter->unlockMode && nodeVo->no < chapter->unlockNodeNo);
    const auto record =
        ChapterData::Instance->GetUserChapterNode(nodeVo->chapterId, nodeVo->no, static_cast<int>(_levelDifficulty));
    canReward = isCleared && record->rewardState != 1;
    rewardObj->SetActive(canReward);
    if (canReward && !inRewardAnimation) nextAnimation = betweenBounces;
}

void ChapterBossItem::OnFrame(float seconds) {
    if (!canReward || inRewardAnimation) return;
    nextAnimation -= seconds;
    if (nextAnimation <= 0) Bounce();
}

void ChapterBossItem::Bounce() {
    constexpr float down = 0.3f, up = 0.25f, shake = 0.2f, degrees = 10;
    inRewardAnimation = true;
    Tweens().Scale(*rewardObj, 0.8f, down).SetEase(Ease::OutQuart).OnEnd([this] {
        Tweens().Scale(*rewardObj, 1, up).SetEase(Ease::OutBack);
        Tweens().ShakeRotation(*rewardObj, shake, degrees).OnEnd([this] {
            Tweens().ShakeRotation(*rewardObj, shake, degrees).OnEnd([this] {
                inRewardAnimation = false;
                nextAnimation = betweenBounces;
            });
        });
    });
}

CountDown ChapterBossItem::DoUnlockAnimation() {
    constexpr int swings = 40;
    const CountDown done = CountDown::Start(1);
    SetLock();
    Tweens().Fade(*lockPic, 0, 1.5f).SetEase(Ease::OutCubic);
    Tweens().ShakePosition(bossPic->object(), 1, {10, 6}, swings).OnEnd([this, done] {
        Tweens().Stop(*lockPic);
        // The page may have been turned meanwhile.
        isUnlock ? SetUnlock() : SetLock();
        done.Next();
    });
    return done;
}

void ChapterBossItem::ClickReward() {
    const int difficulty = static_cast<int>(_levelDifficulty);
    if (canReward) return SendEventLogic::Ask(Requests::ChapterNodeReward{nodeVo->chapterId, nodeVo->no, difficulty});
    UIM::Open<ChapterNodeRewardPanel>([chapter = nodeVo->chapterId, node = nodeVo->no, difficulty](
                                          ChapterNodeRewardPanel& panel) { panel.SetData(chapter, node, difficulty); });
}

}  // namespace duskvale
