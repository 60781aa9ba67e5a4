#include "game/board/effects/EffectLayers.h"

#include "engine/tween/Tween.h"
#include "game/board/SceneResource.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"

namespace duskvale {

using engine::Object;

Object& EffectLayer(int index) {
    return UIM::Layer(index);
}

Object* TakeEffect(const char* name, int layer, engine::Vec2 at) {
    Object* effect = RM::GetPrefab(name);
    if (!effect) return nullptr;
    SceneResource::Adopt(*effect);
    Extends::SetParentInSpriteGroup(*effect, EffectLayer(layer));
    effect->SetWorldPosition(at);
    effect->SetRotation(0);
    effect->SetAlpha(1);
    effect->SetActive(true);
    return effect;
}

void Return(const char* name, Object& effect) {
    effect.Walk([](Object& each) { Tweens().Stop(each); });
    RM::BackToCache(name, effect);
}

}  // namespace duskvale
