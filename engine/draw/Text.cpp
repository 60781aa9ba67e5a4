#include "engine/draw/Text.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/Fields.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/text/GlyphPages.h"
#include "engine/draw/text/Layout.h"
#include "engine/scene/Object.h"

namespace engine {
namespace {

constexpr float smallestShrink = 0.2f;
constexpr float largestLetter = 300;  // pixels; beyond, a letter is enlarged

// What a layout depends on.
struct Settings {
    float size, lineSpacing;
    bool bold, wrap, shrinkToFit;
    Vec2 room;
    bool operator==(const Settings&) const = default;
};

// While its size changes, a text uses one of a few sizes and lets the graphics card shrink it: else every frame of a
// zoom would draw all its letters anew. `pixels` is exact again as soon as the text stands still.
float StepAbove(float pixels) {
    const float step = std::exp2(std::ceil(std::log2(std::max(pixels, 8.f)) * 4) / 4);
    return std::ceil(step);
}

}  // namespace

struct Text::Shown {
    bool textChanged = true;
    Settings settings{};
    std::vector<Letter> letters;
    Layout layout;
    float scale = 1;    // less where the text had to shrink
    Transform2D place;  // when last drawn
    float pixelsPerUnit = 0;
};

Text::Text() : shown_(std::make_unique<Shown>()) {}
Text::~Text() = default;

void Text::SetText(std::string text) {
    if (text == text_) return;
    text_ = std::move(text);
    shown_->textChanged = true;
}

const Text::Shown& Text::Lay() const {
    Shown& s = *shown_;
    const Settings settings{size, lineSpacing, bold, wrap, shrinkToFit, object().size()};
    if (!s.textChanged && settings == s.settings) return s;
    if (s.textChanged || settings.size != s.settings.size || settings.bold != s.settings.bold)
        ReadMarkup(text_, size, bold, s.letters);
    s.textChanged = false;
    s.settings = settings;

    const Vec2 room = settings.room;
    const auto fits = [&](float scale) {
        s.scale = scale;
        s.layout.Place(s.letters, wrap ? room.x : 0, lineSpacing, scale);
        return s.layout.width <= room.x * 1.001f && s.layout.height <= room.y * 1.001f;
    };
    if (fits(1) || !shrinkToFit) return s;
    float low = smallestShrink, high = 1;
    for (int i = 0; i < 7; ++i) {
        const float middle = (low + high) / 2;
        (fits(middle) ? low : high) = middle;
    }
    fits(low);
    return s;
}

float Text::PreferredWidth() const {
    Lay();
    Layout oneLine;
    oneLine.Place(shown_->letters, 0, lineSpacing, 1);
    return oneLine.width;
}

float Text::PreferredHeight(float width) const {
    Lay();
    Layout column;
    column.Place(shown_->letters, width, lineSpacing, 1);
    return column.height;
}

void Text::Describe(Fields& fields) {
    Graphic::Describe(fields);
    std::string text = text_;
    fields("text", text)("size", size)("bold", bold)("align", align, {"Left", "Center", "Right"});
    fields("verticalAlign", verticalAlign, {"Top", "Middle", "Bottom"})("wrap", wrap)("shrinkToFit", shrinkToFit);
    fields("lineSpacing", lineSpacing)("outline", outline)("outlineWidth", outlineWidth)("bottomColor", bottomColor);
    SetText(std::move(text));
}

void Text::Draw(DrawList& list) {
    if (text_.empty()) return;
    const Rect rect = object().rect();
    const Shown& s = Lay();
    const float width = std::max(rect.width, s.layout.width), height = std::max(rect.height, s.layout.height);
    const Vec2 center = rect.Center();
    if (!list.Sees({center.x - width, center.y - height, 2 * width, 2 * height})) return;

    const Transform2D& place = list.transform();
    const bool still =
        shown_->pixelsPerUnit == 0 || (place == shown_->place && list.pixelsPerUnit == shown_->pixelsPerUnit);
    shown_->place = place;
    shown_->pixelsPerUnit = list.pixelsPerUnit;
    // All outlines lie below all letters.
    if (outlineWidth > 0 && outline.a > 0) DrawLetters(list, true, still);
    DrawLetters(list, false, still);
}

void Text::DrawLetters(DrawList& list, bool outlines, bool still) const {
    const Shown& s = *shown_;
    const Rect rect = object().rect();
    const Layout& layout = s.layout;
    const float pixelScale = list.PixelScale();
    if (pixelScale <= 0) return;
    const float spare = rect.height - layout.height;
    const float top = rect.y + rect.height -
                      (verticalAlign == VerticalAlign::Top      ? 0
                       : verticalAlign == VerticalAlign::Middle ? spare / 2
                                                                : spare);
    const Transform2D& place = list.transform();
    const bool snaps = still && place.b == 0 && place.c == 0 && place.a > 0 && place.d > 0;

    for (const Layout::Placed& placed : layout.letters) {
        const Letter& letter = *placed.letter;
        const float letterSize = letter.size * s.scale;
        const float wanted = std::min(letterSize * pixelScale, largestLetter);
        const float pixels =
            std::max(1.f, still ? std::round(wanted * 4) / 4 : std::min(StepAbove(wanted), largestLetter));
        const float unit = letterSize / pixels;  // of one pixel of the drawn letter
        const GlyphPages::Glyph& glyph =
            GlyphPages::Get().Find(letter.code, letter.bold, pixels, outlines ? outlineWidth * s.scale / unit : 0);
        if (!glyph.texture) continue;

        const Layout::Line& line = layout.lines[static_cast<size_t>(placed.line)];
        const float room = rect.width - line.width;
        Vec2 pen{rect.x + placed.x +
                     (align == Align::Left     ? 0
                      : align == Align::Center ? room / 2
                                               : room),
                 top - placed.baseline};
        if (snaps) {  // letters that stand still stand on whole pixels
            const Vec2 pixel = (place.Apply(pen) + list.canvas / 2) * list.pixelsPerUnit;
            pen += Vec2{(std::round(pixel.x) - pixel.x) / place.a, (std::round(pixel.y) - pixel.y) / place.d} /
                   list.pixelsPerUnit;
        }

        Color upper = outlines ? outline : letter.color.value_or(color), lower = upper;
        if (outlines || letter.color) upper.a = lower.a = upper.a * color.a;
        const float left = pen.x + static_cast<float>(glyph.left) * unit;
        const float right = left + static_cast<float>(glyph.width) * unit;
        const float high = pen.y + static_cast<float>(glyph.top) * unit;
        const float low = high - static_cast<float>(glyph.height) * unit;
        if (!outlines && bottomColor != Color{}) {
            // The gradient runs over the height of a letter, from the baseline to its head.
            const auto at = [&](float y) {
                const float t = std::clamp(1 - (y - pen.y) / (letterSize * 0.85f), 0.f, 1.f);
                return Color{upper.r * (1 + (bottomColor.r - 1) * t), upper.g * (1 + (bottomColor.g - 1) * t),
                             upper.b * (1 + (bottomColor.b - 1) * t), upper.a * (1 + (bottomColor.a - 1) * t)};
            };
            lower = at(low);
            upper = at(high);
        }
        const float u = glyph.uv.x, v = glyph.uv.y, u2 = u + glyph.uv.width, v2 = v + glyph.uv.height;
        const auto inside = [&](float x, float y) {
            return Vec2{(x - rect.x) / std::max(rect.width, 1.f), (y - rect.y) / std::max(rect.height, 1.f)};
        };
        const Vec2 from = inside(left, low), to = inside(right, high);
        const Vertex quad[4] = {{left, low, u, v2, lower.r, lower.g, lower.b, lower.a, from.x, from.y},
                                {right, low, u2, v2, lower.r, lower.g, lower.b, lower.a, to.x, from.y},
                                {right, high, u2, v, upper.r, upper.g, upper.b, upper.a, to.x, to.y},
                                {left, high, u, v, upper.r, upper.g, upper.b, upper.a, from.x, to.y}};
        static constexpr uint16_t order[6] = {0, 1, 2, 0, 2, 3};
        list.Triangles(quad, 4, order, 6, glyph.texture);
    }
}

}  // namespace engine
