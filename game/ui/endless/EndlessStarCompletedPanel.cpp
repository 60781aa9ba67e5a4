/*
 * Celebrates the first, second or third star during a run and closes by itself. Open stores the
 * number in a static before it opens the window, because OnOpen and ShowStars read it from there.
 * The stars light up one by one, and the closing is timed from the last of them.
 */
#include "game/ui/endless/EndlessStarCompletedPanel.h"

#include <array>

#include "engine/assets/Fields.h"
#include "game/board/effects/CardEffectParticles.h"
#include "game/board/effects/Ending.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"

namespace duskvale {

using engine::Ease;

void EndlessStarCompletedPanel::Open(int star) {
    // The number later serves as the bound for indexing the three sounds and the star objects, so
    // others are turned away here.
    if (star < 1 || star > 3) return;
    nowStar = star;
    UIM::Open<EndlessStarCompletedPanel>();
}

void EndlessStarCompletedPanel::Describe(engine::Fields& fields) {
    fields("contentBox", contentBox)("bgEffect", bgEffect)("starsLayer", starsLayer);
}

void EndlessStarCompletedPanel::OnOpen() {
    constexpr float seconds = 0.25f;
    // Darkens the stars that an earlier opening lit.
    for (const auto& star : starsLayer->children())
        star->Get<engine::Image>()->sprite = RM::GetSprite("icon_endless_star_1");
    // A shrinking left over from an earlier opening would work against the growth started here.
    Tweens().Stop(*contentBox);
    contentBox->SetScale(0.0f);
    Tweens().Scale(*contentBox, 1, seconds).SetEase(Ease::OutBack);
    bgEffect->SetActive(true);
    ShowStars();
    if (nowStar < 3) return;
    PlaySound(SoundConfig::Effect::light1);
    PlaySound(SoundConfig::Effect::cheer);
}

void EndlessStarCompletedPanel::ShowStars() {
    constexpr float first = 0.8f, between = 0.2f, stay = 1.7f, seconds = 0.25f;
    constexpr std::array sounds = {SoundConfig::Effect::star1, SoundConfig::Effect::star2, SoundConfig::Effect::star3};
    float time = first;
    for (int i = 0; i < nowStar; ++i) {
        engine::Object& star = *starsLayer->children()[static_cast<std::size_t>(i)];
        After(star, time, [&star] {
            star.Get<engine::Image>()->sprite = RM::GetSprite("icon_endless_star_1_2");
            star.SetScale(1.5f);
            Tweens().Scale(star, 1, seconds).SetEase(Ease::OutBack);
            CardEffectParticles::Play("particleEndlessRewardGain", star.worldPosition(), 1, 250);
        });
        PlaySound(sounds[static_cast<std::size_t>(i)], time);
        time += between;
    }
    // The loop has added one interval too many, hence the subtraction. Three stars light at 0.8,
    // 1.0 and 1.2 and leave time at 1.4; 1.4 + 1.7 - 0.2 = 2.9, which is 1.7 seconds after the
    // last.
    After(object(), time + stay - between).End([self = engine::Ref(*this)] {
        // The window may be gone or already closed by now.
        if (!self || !self->isOpen) return;
        Tweens().Scale(*self->contentBox, 0.0f, seconds).SetEase(Ease::InBack).OnEnd([self] {
            if (self) UIM::Close(*self);
        });
    });
}

}  // namespace duskvale
