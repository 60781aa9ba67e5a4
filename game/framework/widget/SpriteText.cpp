#include "game/framework/widget/SpriteText.h"

#include "engine/draw/DrawList.h"
#include "engine/draw/Texture.h"

namespace duskvale {
namespace {

constexpr float spaceWidth = 12;
// Glyphs stand so close that their outlines overlap.
constexpr float gap = -9;

}  // namespace

void SpriteText::Draw(engine::DrawList& list) {
    float width = -gap;
    for (char character : text) {
        const engine::SpritePtr glyph = glyphs(character);
        width += (glyph ? glyph->size.x : spaceWidth) + gap;
    }
    float x = -width / 2;
    for (char character : text) {
        const engine::SpritePtr glyph = glyphs(character);
        if (glyph) {
            const engine::Vec2 size = glyph->size / unit;
            list.Quad({x / unit, -size.y / 2, size.x, size.y}, glyph->texture.get(), glyph->uv, color);
        }
        x += (glyph ? glyph->size.x : spaceWidth) + gap;
    }
}

}  // namespace duskvale
