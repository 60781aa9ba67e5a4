#include "engine/draw/Text.h"
#include "engine/draw/text/GlyphPages.h"
#include "engine/draw/text/Markup.h"
#include "tests/engine/draw/Drawn.h"

namespace engine {
namespace {

std::string Describe(const std::vector<Letter>& letters) {
    std::string all;
    for (const Letter& letter : letters) {
        all += static_cast<char>(letter.code);
        if (letter.bold) all += 'b';
        if (letter.size != 20) all += std::to_string(static_cast<int>(letter.size));
    }
    return all;
}

TEST(Markup, StylesLettersAndKeepsWhatIsNoTag) {
    const auto read = [](std::string_view text) {
        std::vector<Letter> letters;
        ReadMarkup(text, 20, false, letters);
        return letters;
    };
    EXPECT_EQ(Describe(read("a<b>c</b>d")), "acbd");
    EXPECT_EQ(Describe(read("<size=30>a<b>c</size>d</b>e")), "a30cb30dbe");
    EXPECT_EQ(Describe(read("1<2 <i>x</i> <color=nope>y")), "1<2 <i>x</i> <color=nope>y");
    EXPECT_EQ(Describe(read("a</b>c")), "ac");
    EXPECT_EQ(Describe(read("a<")), "a<");

    const Color yellow{1, 1, 0, 1};
    for (const char* text : {"<color=#FF0>x", "<color=#FFFF00>x", "<color=\"#FFFF00\">x", "<color=yellow>x</color>"})
        EXPECT_EQ(read(text).at(0).color, yellow) << text;
    EXPECT_EQ(read("<color=#FF0>x<color=red>y</color>z</color>w").at(2).color, yellow);
    EXPECT_EQ(read("<color=#FF0>x<color=red>y</color>z</color>w").at(3).color, std::nullopt);

    EXPECT_EQ(read("卡").at(0).code, U'卡');
    EXPECT_EQ(read("a\xe5").at(1).code, U'\xfffd');
}

class TextDrawn : public Drawn {
  protected:
    Text& Write(std::string words, Vec2 size = {300, 100}) {
        Text& text = Place({0, 0}, size).Add<Text>();
        text.SetText(std::move(words));
        return text;
    }
    // The upright rectangle of canvas units that is not black.
    Rect Inked() {
        Shoot();
        int left = shot.width, right = -1, top = shot.height, bottom = -1;
        for (int y = 0; y < shot.height; ++y)
            for (int x = 0; x < shot.width; ++x)
                if (shot.At(x, y)[0] > 60) {
                    left = std::min(left, x), right = std::max(right, x);
                    top = std::min(top, y), bottom = std::max(bottom, y);
                }
        const float unit = engine.canvas().x / float(shot.width);
        return {left * unit - engine.canvas().x / 2, engine.canvas().y / 2 - (bottom + 1) * unit,
                (right + 1 - left) * unit, (bottom + 1 - top) * unit};
    }
};

TEST_F(TextDrawn, MeasuresWhatItDrawsAtOnceAfterAnyChange) {
    Text& text = Write("卡牌强化");
    text.size = 40;
    EXPECT_NEAR(text.PreferredWidth(), 160, 1);
    EXPECT_NEAR(Inked().width, 160, 6);
    text.size = 20;
    EXPECT_NEAR(text.PreferredWidth(), 80, 1);
    text.SetText("卡牌强化卡牌");
    EXPECT_NEAR(text.PreferredWidth(), 120, 1);
    const float line = text.PreferredHeight(1000);
    EXPECT_NEAR(text.PreferredHeight(60), 2 * line, 0.1);
    EXPECT_NEAR(text.PreferredHeight(text.PreferredWidth()), line, 0.1);  // what was measured also fits
    text.SetText("卡\n\n牌\n");
    EXPECT_NEAR(text.PreferredHeight(1000), 4 * line, 0.1);
}

TEST_F(TextDrawn, BreaksLinesWhereReadersExpectIt) {
    // Room for `columns` Chinese letters, and the number of lines that this takes.
    struct {
        const char* text;
        int columns, lines;
    } cases[] = {
        {"一二三四", 4, 1},       {"一二三四五", 4, 2}, {"一二三四，五", 4, 2},     {"一二三（四", 4, 2},
        {"ab cd ef gh ij", 3, 3}, {"mmmmmmmmm", 3, 3},  {"一二\xc2\xa0三四", 3, 3}, {"一二三 四", 3, 2},
    };
    Text& text = Write("一");
    const float line = text.PreferredHeight(1000);
    for (const auto& c : cases) {
        text.SetText(c.text);
        EXPECT_NEAR(text.PreferredHeight(24.f * c.columns) / line, c.lines, 0.01) << c.text;
    }
}

TEST_F(TextDrawn, AlignsInItsRectangle) {
    Text& text = Write("国");
    text.size = 40;
    const auto middle = [&] { return Inked().Center(); };
    EXPECT_NEAR(middle().x, 0, 2);
    EXPECT_NEAR(middle().y, 0, 3);
    text.align = Text::Align::Left;
    text.verticalAlign = Text::VerticalAlign::Top;
    EXPECT_NEAR(middle().x, -130, 2);
    EXPECT_NEAR(middle().y, 26, 3);
    text.align = Text::Align::Right;
    text.verticalAlign = Text::VerticalAlign::Bottom;
    EXPECT_NEAR(middle().x, 130, 2);
    EXPECT_NEAR(middle().y, -26, 3);
}

TEST_F(TextDrawn, ShrinksToFitItsRectangle) {
    Text& text = Write("一段放不下的很长的文字一段放不下的很长的文字", {200, 50});
    text.size = 40;
    text.shrinkToFit = true;
    const Rect ink = Inked();
    EXPECT_LE(ink.width, 200);
    EXPECT_LE(ink.height, 50);
    EXPECT_GT(ink.height, 30);
}

TEST_F(TextDrawn, AnOutlineSurroundsTheLetters) {
    Text& text = Write("■");
    text.size = 60;
    text.color = {1, 0, 0, 1};
    const Rect plain = Inked();
    text.outline = {1, 1, 1, 1};
    text.outlineWidth = 5;
    const Rect outlined = Inked();
    EXPECT_NEAR(outlined.width, plain.width + 10, 1.5);
    EXPECT_EQ(At(0, plain.Center().y), (std::array{255, 0, 0}));
    EXPECT_EQ(At(plain.x - 2.5f, plain.Center().y), (std::array{255, 255, 255}));
}

// More different letters than the pages kept for them hold at once, while one text stays on the screen.
TEST_F(TextDrawn, NeverLosesLettersThatAreShown) {
    Text& kept = Write("国国国国", {700, 60});
    kept.size = 40;
    kept.object().SetLocalPosition({0, 400});
    const Rect before = Inked();
    Text& other = Write("", {750, 700});
    other.size = 60;
    for (char32_t first = 0x4e00; first < 0x4e00 + 130 * 20; first += 130) {
        std::string words;
        for (char32_t c = first; c < first + 130; ++c)
            for (char byte : {char(0xe0 | c >> 12), char(0x80 | (c >> 6 & 63)), char(0x80 | (c & 63))}) words += byte;
        other.SetText(words);
        for (int i = 0; i < 100; ++i) GlyphPages::Get().NextFrame();  // as if each text stayed for a while
        engine.Frame(1.0 / 60);
    }
    other.SetText("");
    EXPECT_EQ(Inked(), before);
    EXPECT_LE(GlyphPages::Get().pageCount(), 4u);
}

}  // namespace
}  // namespace engine
