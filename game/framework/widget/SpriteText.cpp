#include "game/framework/widget/SpriteText.h"

#include <algorithm>

#include "engine/draw/DrawList.h"
#include "engine/draw/Texture.h"

namespace duskvale {
namespace {

constexpr int originSize = 64;  // the height of a glyph, which is as wide where there is none

}  // namespace

void SpriteText::SetText(const std::string& value) {
    if (value == text) return;
    text = value;
    RefreshText();
}

int SpriteText::MostLines() const {
    const int line = box.fontSize + box.lineGap;
    return box.multiLine && line > 0 ? std::max(box.height / line, 1) : 1;
}

void SpriteText::RefreshText() {
    words.clear();
    const int limit = static_cast<int>(static_cast<float>(originSize) / static_cast<float>(box.fontSize) *
                                       static_cast<float>(box.width));
    const auto gap = static_cast<float>(box.textGap);
    float pen = 0, widest = 0;
    int line = 0;
    bool isEmpty = true;  // the line
    for (const char character : text) {
        const engine::SpritePtr glyph = character == ' ' ? nullptr : glyphs(character);
        const float width = glyph              ? glyph->size.x
                            : character == ' ' ? static_cast<float>(box.spaceGap)
                                               : static_cast<float>(originSize);
        // One that is wider than the whole box stands alone.
        if (!isEmpty && gap + pen + width > static_cast<float>(limit)) {
            if (++line == MostLines()) break;
            pen = 0;
        }
        isEmpty = false;
        if (glyph) words.push_back({glyph, {pen, static_cast<float>(-line * (box.lineGap + originSize))}});
        pen += gap + width;
        widest = std::max(widest, pen - gap);
    }
    for (Word& word : words) word.point.x -= widest / 2;
}

void SpriteText::Draw(engine::DrawList& list) {
    for (const auto& [glyph, point] : words) {
        const engine::Vec2 size = glyph->size / unit;
        list.Quad({point.x / unit, point.y / unit - size.y / 2, size.x, size.y}, glyph->texture.get(), glyph->uv,
                  color);
    }
}

}  // namespace duskvale
