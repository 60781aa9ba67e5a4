#pragma once
#include <string>
#include <string_view>

#include "engine/draw/Sprite.h"

namespace duskvale {

// The pictures of cards, all from the few textures of the bundle "game_cards", so that the whole board is drawn at
// once.
class SceneResource {
  public:
    // None, with a line in the log, for an unknown name.
    static engine::SpritePtr GetSprite(const std::string& name);
    // The picture of a character of a number: a digit or one of + - . = & * / ?
    static engine::SpritePtr GetGlyph(char character);
};

}  // namespace duskvale
