#pragma once
#include <string>
#include <vector>

#include "engine/draw/Graphic.h"
#include "engine/draw/Sprite.h"

namespace duskvale {

// A number written with pictures of digits, around the middle of its object. Because they come from the same texture as
// the cards, all numbers of a board are drawn together with them.
class SpriteText : public engine::Graphic {
  public:
    // None for a character without a picture, which is logged.
    using Glyphs = engine::SpritePtr (*)(char character);
    enum class Alignment { Left, Middle, Right };

    // What the text has room for. What does not fit is left out.
    struct Box {
        int width = 100, height = 1;  // in the units of the font size
        int fontSize = 24;
        bool multiLine = false;
        // In canvas units, as the glyphs: between lines, for a space, and after each character. Digits stand so close
        // that their outlines overlap.
        int lineGap = 1, spaceGap = 12, textGap = -9;
        // Kept for whoever asks: the text stands around its middle.
        Alignment alignment = Alignment::Middle;
        int offsetX = 0, offsetY = 0;
    };

    // `unit`: the canvas units of a glyph that make one unit of the object.
    explicit SpriteText(Glyphs glyphs, float unit = 1) : glyphs(glyphs), unit(unit) {}
    SpriteText(Glyphs glyphs, float unit, const Box& box) : glyphs(glyphs), unit(unit), box(box) {}

    const std::string& Text() const { return text; }
    // The same text keeps its pictures. A text that goes on in another run must be emptied first, to get new ones.
    void SetText(const std::string& value);
    void Draw(engine::DrawList& list) override;
    bool ContainsWorld(engine::Vec2) const override { return false; }

  private:
    struct Word {
        engine::SpritePtr glyph;
        engine::Vec2 point;  // of its left edge, at half its height
    };
    void RefreshText();
    int MostLines() const;

    Glyphs glyphs;
    float unit;
    Box box;
    std::string text;
    std::vector<Word> words;
};

}  // namespace duskvale
