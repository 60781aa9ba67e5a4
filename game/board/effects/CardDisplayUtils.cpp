/*
 * Animates the content of a card in or out according to its display type. Show and Hide first call
 * Reset, which ends running tweens and restores the resting pose, and then start a fade together
 * with the motion of the type. They return the motion, or the fade where there is no motion.
 */
#include "game/board/effects/CardDisplayUtils.h"

#include <stdexcept>

#include "engine/scene/Object.h"
#include "game/framework/widget/Shortcuts.h"

namespace duskvale {

using engine::Ease;
using engine::Object;
using engine::Tween;
using engine::Vec2;

namespace {

// Unit direction of a slide, with y pointing up. Types that are no slide throw, so Show and Hide
// must handle those before their default case.
Vec2 SideOf(CardDisplayType type) {
    switch (type) {
        case CardDisplayType::Up:
            return {0, 1};
        case CardDisplayType::Down:
            return {0, -1};
        case CardDisplayType::Left:
            return {-1, 0};
        case CardDisplayType::Right:
            return {1, 0};
        default:
            throw std::out_of_range("type");
    }
}

}  // namespace

void CardDisplayUtils::Reset(Object& content) {
    // Stopped first, or a tween still running would overwrite the pose set below. The opacity is
    // left alone, so Hide fades from what is visible now.
    Tweens().Stop(content);
    content.SetLocalPosition({});
    content.SetScale(1);
    content.SetRotation(0);
}

Tween CardDisplayUtils::Show(CardDisplayType type, Object& content, float delay, float step) {
    Reset(content);
    content.SetAlpha(0);
    Tween fade = Tweens().Fade(content, 1, Duration).SetEase(Ease::OutCubic).SetDelay(delay);
    switch (type) {
        case CardDisplayType::None:
        case CardDisplayType::Fade:
            return fade;
        case CardDisplayType::Scale:
            content.SetScale(0.0f);
            return Tweens().Scale(content, 1, Duration).SetEase(Ease::OutBack).SetDelay(delay);
        case CardDisplayType::Flip:
            // No width at full height, so the card seems to open around its upright axis.
            content.SetScale(Vec2{0, 1});
            return Tweens().Scale(content, 1, Duration).SetEase(Ease::OutCubic).SetDelay(delay);
        default:
            // Right with a step of 50 starts at (50, 0) and slides to the middle; Hide ends there
            // instead.
            content.SetLocalPosition(SideOf(type) * step);
            return Tweens().Move(content, {}, Duration).SetEase(Ease::OutCubic).SetDelay(delay);
    }
}

Tween CardDisplayUtils::Hide(CardDisplayType type, Object& content, float delay, float step) {
    Reset(content);
    Tween fade = Tweens().Fade(content, 0, Duration).SetEase(Ease::OutCubic).SetDelay(delay);
    switch (type) {
        case CardDisplayType::None:
            return fade;
        // Fade shrinks the content here too, while in Show it changes only the opacity.
        case CardDisplayType::Fade:
        case CardDisplayType::Scale:
            return Tweens().Scale(content, 0.0f, Duration).SetEase(Ease::InBack).SetDelay(delay);
        case CardDisplayType::Flip:
            return Tweens().Scale(content, Vec2{0, 1}, Duration).SetEase(Ease::OutCubic).SetDelay(delay);
        default:
            return Tweens().Move(content, SideOf(type) * step, Duration).SetEase(Ease::OutCubic).SetDelay(delay);
    }
}

}  // namespace duskvale
