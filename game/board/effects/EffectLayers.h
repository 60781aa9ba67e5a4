#pragma once
#include "engine/scene/Object.h"

namespace duskvale {

// Where things are drawn that are no part of a card, from back to front: 1 effects over the board, 2 stamped words,
// 4 rising numbers, 5 speech.
engine::Object& EffectLayer(int index);

// An instance of a template, or none, active at that place of the canvas. To be given back with Return().
engine::Object* TakeEffect(const char* name, int layer, engine::Vec2 at);
// Also stops whatever moves on it.
void Return(const char* name, engine::Object& effect);

}  // namespace duskvale
