#pragma once
#include "engine/draw/Material.h"
#include "engine/tween/Tween.h"
#include "game/framework/sound/SoundManager.h"

namespace duskvale {

engine::Tweens& Tweens();

SoundNode PlaySound(SoundConfig::Effect sound, float delay = 0);
void PlayMusic(SoundConfig::Bg music);

// What cannot be had yet is drawn with it.
engine::MaterialPtr GrayMaterial();

// A bar is as full as the right anchor of its part "fill" says.
void SetBar(engine::Object& bar, float part);

}  // namespace duskvale
