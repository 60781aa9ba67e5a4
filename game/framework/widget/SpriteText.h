#pragma once
#include <string>

#include "engine/draw/Graphic.h"
#include "engine/draw/Sprite.h"

namespace duskvale {

// A number written with pictures of digits, around the middle of its object. Because they come from the same texture as
// the cards, all numbers of a board are drawn together with them.
class SpriteText : public engine::Graphic {
  public:
    using Glyphs = engine::SpritePtr (*)(char character);

    // `unit`: the canvas units of a glyph that make one unit of the object.
    explicit SpriteText(Glyphs glyphs, float unit = 1) : glyphs(glyphs), unit(unit) {}

    const std::string& Text() const { return text; }
    void SetText(std::string value) { text = std::move(value); }
    void Draw(engine::DrawList& list) override;
    bool ContainsWorld(engine::Vec2) const override { return false; }

  private:
    Glyphs glyphs;
    float unit;
    std::string text;
};

}  // namespace duskvale
