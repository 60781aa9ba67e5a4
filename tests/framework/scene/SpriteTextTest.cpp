/*
 * Checks where SpriteText puts its glyphs, by reading the corners of the quads that the engine
 * collects for drawing. The glyphs have no image, only widths that are easy to add up, so the
 * expected places can be worked out by hand. A counter in the glyph source also shows that an
 * unchanged text is not laid out again.
 */
#include "engine/draw/DrawList.h"
#include "game/framework/widget/SpriteText.h"
#include "tests/framework/scene/Stage.h"

namespace duskvale {
namespace {

// Counts the requests for glyphs, including those that find none.
int asked = 0;

// Digits are ten times as wide as they say; everything else has no picture.
engine::SpritePtr Glyph(char character) {
    ++asked;
    if (character < '1' || character > '9') return nullptr;
    auto glyph = std::make_shared<engine::Sprite>();
    glyph->size = {static_cast<float>(character - '0') * 10, 64};
    return glyph;
}

struct SpriteTextTest : Stage {
    // The left and lower edges of the glyphs that are drawn.
    std::vector<engine::Vec2> Draw(const SpriteText::Box& box, const std::string& text) {
        // Otherwise the text of the case before would be collected too.
        Root().DestroyChildren();
        SpriteText& shown = Root().AddChild("text").Add<SpriteText>(Glyph, 1.0f, box);
        shown.SetText(text);
        // Set back after the first layout, so that setting the same text again and drawing it must
        // ask for nothing.
        asked = 0;
        shown.SetText(text);
        engine::DrawList list;
        list.Collect(Root());
        EXPECT_EQ(asked, 0) << "it is laid out only when it changes";
        std::vector<engine::Vec2> places;
        // Four vertices make one glyph, and the first of them is its left lower corner.
        for (std::size_t i = 0; i < list.vertices.size(); i += 4)
            places.push_back({list.vertices[i].x, list.vertices[i].y});
        return places;
    }
};

TEST_F(SpriteTextTest, FillsItsBoxLineByLine) {
    using Places = std::vector<engine::Vec2>;
    // "46" is 40 + 60 = 100 wide and just fits: it starts at -50, and the 6 follows at -10.
    const SpriteText::Box line{.width = 100, .fontSize = 64, .textGap = 0};  // as wide as it says
    SpriteText::Box lines = line;
    lines.multiLine = true;
    // Room for two lines, 65 apart, and a rest too small for a third.
    lines.height = 2 * (64 + 1) + 10;
    SpriteText::Box low = lines;
    low.height = 5;
    SpriteText::Box close = line;
    // Now "46" is 40 - 10 + 60 = 90 wide, so it starts at -45 and the 6 at -45 + 40 - 10 = -15.
    close.textGap = -10;
    // The boxes are held by reference, so they must outlive the table.
    const struct {
        const char* what;
        const SpriteText::Box& box;
        const char* text;
        Places places;
    } cases[] = {
        {"around the middle", line, "46", {{-50, -32}, {-10, -32}}},
        {"what does not fit is left out", line, "461", {{-50, -32}, {-10, -32}}},
        {"glyphs may overlap", close, "46", {{-45, -32}, {-15, -32}}},
        {"a space has a width of its own", line, "4 4", {{-46, -32}, {6, -32}}},
        {"a missing glyph leaves room", line, "1x1", {{-42, -32}, {32, -32}}},
        {"on the next line", lines, "4614", {{-50, -32}, {-10, -32}, {-50, -97}, {-40, -97}}},
        {"until the box is full", lines, "999", {{-45, -32}, {-45, -97}}},
        {"one line fits always", low, "99", {{-45, -32}}},
    };
    // In "4 4" the space takes 12, and in "1x1" the missing glyph takes 64, the font size. Further
    // lines begin at the left edge of the first one and are not centred on their own.
    for (const auto& each : cases) EXPECT_EQ(Draw(each.box, each.text), each.places) << each.what;
    SpriteText::Box narrow = lines;
    narrow.width = 50;
    EXPECT_EQ(Draw(narrow, "91"), (Places{{-45, -32}, {-45, -97}})) << "one that is too wide stands alone";
}

}  // namespace
}  // namespace duskvale
