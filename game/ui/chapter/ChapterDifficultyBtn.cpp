#include "game/ui/chapter/ChapterDifficultyBtn.h"

#include "engine/assets/Fields.h"
#include "game/board/effects/CardEffectParticles.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"

namespace duskvale {

void ChapterDifficultyBtn::Describe(engine::Fields& fields) {
    fields("darkGo", darkGo)("lightGo", lightGo)("locked", locked);
}

void ChapterDifficultyBtn::OnLoaded() {
    Extends::AddClick(object(), [this] {
        if (onClick) onClick();
    });
}

void ChapterDifficultyBtn::SetLock() {
    SetSelect(false);
    isLocked = true;
    locked->SetActive(true);
}

void ChapterDifficultyBtn::SetSelect(bool selected) {
    lightGo->SetActive(selected);
    darkGo->SetActive(!selected);
}

void ChapterDifficultyBtn::SetUnlock() {
    isLocked = false;
    locked->SetActive(false);
}

void ChapterDifficultyBtn::SetUnlockEffect() {
    constexpr float seconds = 2, shake = 0.5f, strength = 4;
    constexpr int order = 500, swings = 20;
    PlaySound(SoundConfig::Effect::cardConfirm);
    CardEffectParticles::Play("particleTagPurify", locked->worldPosition(), seconds, order);
    CardEffectParticles::Play("particlePointHint", object().worldPosition(), seconds, order);
    locked->SetActive(true);
    Tweens().ShakePosition(*locked, shake, {strength, strength}, swings).OnEnd([this] { locked->SetActive(isLocked); });
}

}  // namespace duskvale
