#include "game/board/effects/Decorations.h"

#include <algorithm>

#include "engine/particles/Particles.h"
#include "game/board/SceneBaseCard.h"
#include "game/board/effects/EffectLayers.h"
#include "game/board/effects/Ending.h"
#include "game/framework/assets/RM.h"
#include "game/framework/save/PathUtil.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"

namespace duskvale {

using engine::Ease;
using engine::Object;
using engine::Vec2;

namespace {

void Grow(Object& object, const Decoration& what) {
    const float scale = 0.8f + 0.2f * what.size;
    if (what.grow == 0) {
        object.SetScale(scale);
        object.SetAlpha(1);
        return;
    }
    const Ease ease = what.shrinks ? Ease::OutCubic : Ease::OutBack;
    Tweens().Scale(object, scale, what.grow).SetDelay(what.pause).SetEase(ease);
    Tweens().Fade(object, 1, what.grow).SetDelay(what.pause);
}

}  // namespace

void Decorations::Show(const CardPtr& card, const std::vector<Decoration>& wanted) {
    std::vector<Decoration> missing = wanted;
    for (Shown& each : shown) {
        if (each.card != card || !each.object) continue;
        // The same in another size goes on from the size that it has.
        const auto isResized = [&each](Decoration other) {
            const float size = std::exchange(other.size, each.what.size);
            return size != each.what.size && other == each.what;
        };
        const auto found = std::find_if(missing.begin(), missing.end(), isResized);
        if (found == missing.end()) continue;
        each.what = *found;
        Grow(*each.object, each.what);
    }
    std::vector<Shown> old;
    std::erase_if(shown, [&](const Shown& each) {
        if (each.card != card) return false;
        const auto found = std::find(missing.begin(), missing.end(), each.what);
        if (found == missing.end()) {
            old.push_back(each);
            return true;
        }
        missing.erase(found);
        return false;
    });
    for (const Shown& each : old) Remove(each);
    for (const Decoration& each : missing) Add(card, each);
}

void Decorations::Add(const CardPtr& card, const Decoration& what) {
    Object* object = layer ? RM::GetPrefab(what.name) : nullptr;
    if (!object) return;
    Extends::SetParentInSpriteGroup(*object, *layer);
    const Vec2 from = SceneBaseCard::Grid2Screen(what.at);
    object->SetLocalPosition(from);
    object->SetRotation(0);
    object->SetAlpha(0);
    object->SetScale(0.0f);
    if (!what.parts.empty()) {
        for (const auto& part : object->children())
            part->SetActive(std::find(what.parts.begin(), what.parts.end(), part->name) != what.parts.end());
    }
    if (what.to != Cell{}) {
        const Vec2 to = SceneBaseCard::Grid2Screen(what.to);
        if (Object* end = object->FindPath("LightningEnd"))
            end->SetLocalPosition(to - from);
        else
            object->SetRotation(MathUtil::GetAngle(from, to));
    }
    if (what.glow) {
        const Object* glow = object->FindPath("main/Glow");
        if (auto* particles = glow ? glow->Get<engine::Particles>() : nullptr) particles->startColor = *what.glow;
    }
    object->SetActive(true);
    Grow(*object, what);
    SoundNode sound;
    if (!what.sound.empty() && SoundManager::Instance)
        sound = SoundManager::Instance->PlayEffect(what.sound, true, true);
    shown.push_back({card, what, object, sound});
}

void Decorations::Remove(const Shown& old) {
    if (old.sound) old.sound->Stop(true, 0.3f);
    if (!old.object) return;
    const auto putAway = [name = old.what.name, object = old.object] {
        if (object) Return(name.c_str(), *object);
    };
    if (!old.what.shrinks) return putAway();
    Ending(Tweens().Scale(*old.object, 0, old.what.grow).SetEase(Ease::OutCubic), putAway);
}

std::vector<CardPtr> Decorations::Cards() const {
    std::vector<CardPtr> cards;
    for (const Shown& each : shown)
        if (std::find(cards.begin(), cards.end(), each.card) == cards.end()) cards.push_back(each.card);
    return cards;
}

void Decorations::Clear() {
    for (Shown& each : std::exchange(shown, {})) {
        each.what.shrinks = false;
        Remove(each);
    }
}

}  // namespace duskvale
