/*
 * Plays pooled particle templates at a point or along a way. Start does the common part: it takes
 * the object, plans its fade and gives it back when the time is over. Play returns the token of
 * that whole time, while both PlayTail forms return one that ends on arrival and leave the rest to
 * burn out unattended.
 */
#include "game/board/effects/CardEffectParticles.h"

#include <algorithm>

#include "engine/tween/Tween.h"
#include "game/board/effects/EffectLayers.h"
#include "game/board/effects/Ending.h"
#include "game/framework/widget/Shortcuts.h"

namespace duskvale {

using engine::Ease;
using engine::Object;
using engine::Vec2;

namespace {

constexpr const char* ringsPath = "main/Square";

// Takes the particles, and gives them back after that time. What still glows then fades.
Object* Start(const std::string& name, Vec2 at, float seconds, int layer, CountDown& end) {
    Object* particles = TakeEffect(name.c_str(), 1, at);
    if (!particles) return nullptr;
    particles->SetOrder(layer);
    constexpr float fade = 0.2f;
    // With 2 seconds the fade runs from 1.8 to 2. For less than 0.2 seconds it begins at once.
    Tweens().Fade(*particles, 0, fade).SetDelay(std::max(0.0f, seconds - fade));
    end = After(*particles, seconds, [name, taken = engine::Ref<Object>(particles)] {
        if (!taken) return;
        // PlayTail may have switched the rings on; left on, they would show at the next use of
        // this object.
        if (Object* rings = taken->FindPath(ringsPath)) rings->SetActive(false);
        Return(name.c_str(), *taken);
    });
    return particles;
}

}  // namespace

CountDown CardEffectParticles::Play(const std::string& name, Vec2 at, float seconds, int layer, float rotation,
                                    float scale) {
    CountDown end;
    if (Object* particles = Start(name, at, seconds, layer, end)) {
        particles->SetRotation(rotation);
        particles->SetScale(scale);
    }
    return end;
}

CountDown CardEffectParticles::PlayTail(const std::string& name, Vec2 from, Vec2 to, float seconds, float rotation,
                                        bool hasRings) {
    // The tail itself needs a moment to burn down after the arrival.
    constexpr float afterglow = 0.4f;
    // Filled by Start but not returned, as the caller waits for the arrival only. With 0.5 seconds
    // of flight the tail arrives at 0.5, fades from 0.7 and goes back at 0.9.
    CountDown end;
    Object* particles = Start(name, from, seconds + afterglow, tailLayer, end);
    if (!particles) return {};
    particles->SetRotation(rotation);
    if (Object* rings = hasRings ? particles->FindPath(ringsPath) : nullptr) rings->SetActive(true);
    return Ending(Tweens().MoveWorld(*particles, to, seconds).SetEase(Ease::OutCubic));
}

CountDown CardEffectParticles::PlayTail(const std::string& name, const std::vector<Vec2>& path, float seconds) {
    // The first point is needed below as the starting place.
    if (path.empty()) return {};
    constexpr float afterglow = 0.4f;
    CountDown end;
    Object* particles = Start(name, path.front(), seconds + afterglow, tailLayer, end);
    if (!particles) return {};
    std::vector<Vec2> points;
    // The points are given on the canvas, but the tween moves the object within its parent.
    for (Vec2 point : path) points.push_back(particles->parent()->ToLocal(point));
    return Ending(Tweens().MoveAlong(*particles, std::move(points), seconds).SetEase(Ease::Linear));
}

}  // namespace duskvale
