#include "game/framework/window/WindowMovie.h"

#include "engine/Engine.h"
#include "engine/particles/Particles.h"
#include "engine/tween/Tween.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"

namespace duskvale {

using engine::Color;
using engine::Ease;
using engine::Image;
using engine::Object;
using engine::Ref;

namespace {

constexpr Color clear{1, 1, 1, 0};

// Covers the screen during a transition; kept for the next one.
Ref<Image> _frogMask;

Image& FrogMask() {
    if (_frogMask) return *_frogMask;
    // In front of all windows, but for the questions and toasts of the top layer.
    constexpr int order = 499;
    Object& holder = UIM::Layer(1).AddChild("frogMask");
    holder.SetActive(false);
    holder.SetAnchors({0, 0}, {1, 1});
    holder.SetOrder(order);
    Image& image = holder.Add<Image>();
    image.touchTarget = true;
    _frogMask = image;
    return image;
}

}  // namespace

// --- One window

CountDown WindowMovie::ScaleIn(Window& window) {
    constexpr float seconds = 0.4f;
    const CountDown done = CountDown::Start(1);
    window.window->SetScale(0);
    Tweens().Scale(*window.window, 1, seconds).SetEase(Ease::OutBack);
    window.mask->color = clear;
    Tweens().Tint(*window.mask, window.origin, seconds).OnEnd([done] { done.Next(); });
    return done;
}

CountDown WindowMovie::ScaleOut(Window& window) {
    constexpr float seconds = 0.4f, small = 0.1f;
    const CountDown done = CountDown::Start(1);
    window.window->SetScale(1);
    Tweens().Scale(*window.window, small, seconds).SetEase(Ease::InBack);
    Tweens().Tint(*window.mask, clear, seconds).OnEnd([done] { done.Next(); });
    return done;
}

CountDown WindowMovie::SlideOut(Window& window, float way) {
    constexpr float seconds = 0.3f;
    const CountDown done = CountDown::Start(1);
    Object& object = window.object();
    const engine::Vec2 rest = object.localPosition();
    Tweens().Move(object, {rest.x + way, rest.y}, seconds).OnEnd([&object, rest, done] {
        object.SetLocalPosition(rest);
        done.Next();
    });
    return done;
}

CountDown WindowMovie::LeftOut(Window& window) {
    return SlideOut(window, -engine::Engine::Get().canvas().x);
}

CountDown WindowMovie::RightOut(Window& window) {
    return SlideOut(window, engine::Engine::Get().canvas().x);
}

CountDown WindowMovie::FadeOut(Window& window) {
    constexpr float seconds = 0.3f;
    const CountDown done = CountDown::Start(1);
    Object& object = window.object();
    Tweens().Fade(object, 0, seconds).OnEnd([&object, done] {
        object.SetAlpha(1);
        done.Next();
    });
    return done;
}

void WindowMovie::Finish(Window& window) {
    const Ref<Window> kept = window;
    if (window.window) Tweens().Stop(*window.window, true);
    if (kept && window.mask) Tweens().Stop(*window.mask, true);
    if (kept) Tweens().Stop(window.object(), true);
}

void WindowMovie::Restore(Window& window) {
    if (window.window) window.window->SetScale(1);
    if (window.mask) window.mask->color = window.origin;
}

// --- Transitions

CountDown WindowMovie::NormalFrogIn(std::function<void()> doOpen) {
    const CountDown done = CountDown::Start(1);
    DoNormalFrog(std::move(doOpen), [done] { done.Next(); });
    return done;
}

CountDown WindowMovie::EndlessFrogIn(std::function<void()> doOpen) {
    const CountDown done = CountDown::Start(1);
    DoEndlessFrog(std::move(doOpen), [done] { done.Next(); });
    return done;
}

void WindowMovie::DoNormalFrog(std::function<void()> onFrogShow, std::function<void()> onFrogEnd) {
    DoFrog("particleFrog", std::move(onFrogShow), std::move(onFrogEnd));
}

void WindowMovie::DoEndlessFrog(std::function<void()> onFrogShow, std::function<void()> onFrogEnd) {
    DoFrog("particleFrogEndless", std::move(onFrogShow), std::move(onFrogEnd));
}

void WindowMovie::DoFrog(const std::string& frogName, std::function<void()> onFrogShow,
                         std::function<void()> onFrogEnd) {
    constexpr float lead = 0.3f;  // the effect alone, before the colour
    Image& mask = FrogMask();
    // One that still runs shares the mask. It has two fades, of which the second begins with the end of the first.
    for (int i = 0; i < 2; ++i) Tweens().Stop(mask, true);

    const Ref<Object> frog = RM::GetPrefab(frogName);
    float duration = 1;
    Color color{0, 0, 0, 1};
    if (frog) {
        Extends::SetParentInSpriteGroup(*frog, UIM::Layer(5));
        const Object* main = frog->FindPath("main");
        if (const auto* particles = main ? main->Get<engine::Particles>() : nullptr) {
            duration = particles->duration;
            color = particles->startColor;
        }
    }
    PlaySound(SoundConfig::Effect::frogFast);

    mask.color = color.WithAlpha(0);
    mask.object().SetActive(true);
    const float half = (duration - lead) * 0.5f;
    const auto end = [frogName, frog, onFrogEnd = std::move(onFrogEnd)] {
        if (_frogMask) _frogMask->object().SetActive(false);
        if (frog) RM::BackToCache(frogName, *frog);
        if (onFrogEnd) onFrogEnd();
    };
    Tweens().Fade(mask, 1, half).SetDelay(lead).OnEnd([half, end, onFrogShow = std::move(onFrogShow)] {
        if (onFrogShow) onFrogShow();
        if (_frogMask)
            Tweens().Fade(*_frogMask, 0, half).OnEnd(end);
        else
            end();
    });
}

}  // namespace duskvale
