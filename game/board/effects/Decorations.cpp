#include "game/board/effects/Decorations.h"

#include <algorithm>

#include "engine/particles/Particles.h"
#include "game/board/SceneBaseCard.h"
#include "game/board/effects/EffectLayers.h"
#include "game/framework/assets/RM.h"
#include "game/framework/save/PathUtil.h"
#include "game/framework/widget/Extends.h"

namespace duskvale {

using engine::Object;
using engine::Vec2;

void Decorations::Show(const CardPtr& card, const std::vector<Decoration>& wanted) {
    std::vector<Decoration> missing = wanted;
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
    object->SetAlpha(1);
    object->SetScale(0.8f + 0.2f * what.size);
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
    SoundNode sound;
    if (!what.sound.empty() && SoundManager::Instance)
        sound = SoundManager::Instance->PlayEffect(what.sound, true, true);
    shown.push_back({card, what, object, sound});
}

void Decorations::Remove(const Shown& old) {
    if (old.sound) old.sound->Stop(true, 0.3f);
    if (old.object) Return(old.what.name.c_str(), *old.object);
}

std::vector<CardPtr> Decorations::Cards() const {
    std::vector<CardPtr> cards;
    for (const Shown& each : shown)
        if (std::find(cards.begin(), cards.end(), each.card) == cards.end()) cards.push_back(each.card);
    return cards;
}

void Decorations::Clear() {
    for (const Shown& each : std::exchange(shown, {})) Remove(each);
}

}  // namespace duskvale
