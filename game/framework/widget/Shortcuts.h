#pragma once
#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/tween/Tween.h"
#include "game/framework/sound/SoundManager.h"

namespace duskvale {

inline engine::Tweens& Tweens() {
    return engine::Engine::Get().tweens();
}

inline SoundNode PlaySound(SoundConfig::Effect sound, float delay = 0) {
    return SoundManager::Instance ? SoundManager::Instance->PlayEffect(sound, false, false, 1, delay) : SoundNode();
}

inline void PlayMusic(SoundConfig::Bg music) {
    if (SoundManager::Instance) SoundManager::Instance->PlayBg(music);
}

// What cannot be had yet is drawn with it.
inline engine::MaterialPtr GrayMaterial() {
    return engine::Engine::Get().assets().FindMaterial("shaders/materials/cardViewGray");
}

// A bar is as full as the right anchor of its part "fill" says.
inline void SetBar(engine::Object& bar, float part) {
    engine::Object* fill = bar.FindPath("fill");
    if (!fill) return;
    fill->SetActive(part > 0);
    fill->SetAnchors({0, 0}, {part < 1 ? part : 1, 1});
}

}  // namespace duskvale
