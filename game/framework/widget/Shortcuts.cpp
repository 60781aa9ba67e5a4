#include "game/framework/widget/Shortcuts.h"

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Object.h"

namespace duskvale {

engine::Tweens& Tweens() {
    return engine::Engine::Get().tweens();
}

SoundNode PlaySound(SoundConfig::Effect sound, float delay) {
    return SoundManager::Instance ? SoundManager::Instance->PlayEffect(sound, false, false, 1, delay) : SoundNode();
}

void PlayMusic(SoundConfig::Bg music) {
    if (SoundManager::Instance) SoundManager::Instance->PlayBg(music);
}

engine::MaterialPtr GrayMaterial() {
    return engine::Engine::Get().assets().FindMaterial("shaders/materials/cardViewGray");
}

void SetBar(engine::Object& bar, float part) {
    engine::Object* fill = bar.FindPath("fill");
    if (!fill) return;
    fill->SetActive(part > 0);
    fill->SetAnchors({0, 0}, {part < 1 ? part : 1, 1});
}

}  // namespace duskvale
