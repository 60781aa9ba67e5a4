#include <gmock/gmock.h>

#include "tools/pack/Stencil.h"

namespace duskvale::pack {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

std::string Fill(const std::string& text, const Values& values = {}) {
    StencilBook book;
    book.SetGlyphs({{"leaf", "<path/>"}, {"ring", "<path d=\"m1 1h8v8h-8zm2 3.5.5 1a1 1 0 01-1 1zL9 9z\"/>"}});
    book.Add("dot", "({{id}} {{r}})");
    book.Add("test", text);
    return book.Fill("test", values);
}

TEST(StencilTest, FillsItsGaps) {
    const struct {
        const char *text, *filled;
    } cases[] = {
        {"{{w - 2 * 3}} {{(w-2)*3}}", "4 24"},
        {"{{w / 4}} {{-w}} {{0.1 + 0.2}}", "2.5 -10 0.3"},
        {"{{w > 5 ? 'wide' : 'slim'}} {{kind == 'food' ? 1 : 0}}", "wide 1"},
        {"{{mix('#000000', '#ff8000', 0.5)}}", "#804000"},
        {"{{or('depth', 7)}} {{or('w', 7)}}", "7 10"},
        {"{{glyph('leaf')}}", "<path/>"},
        {"{{contours('ring', '0,2')}}", "<path d=\"M1 1h8v8h-8z\"/><path d=\"M3 4.5L9 9z\"/>"},
        {"{{solid('ring')}}",
         "<path d=\"M1 1h8v8h-8z\"/><path d=\"M3 4.5l.5 1a1 1 0 01-1 1z\"/><path d=\"M3 4.5L9 9z\"/>"},
        {"{{words('a 2 b')}} {{word('a 2 b', 1) * 3}}", "3 6"},
        {"{{each i 3}}{{i * w}},{{end}}", "0,10,20,"},
        {"{{if w == 10}}yes{{else}}no{{end}}{{if 0}}never{{end}}", "yes"},
        {"{{set half w / 2}}{{half}}", "5"},
        {"{{id}}{{use dot r=w/2}}{{use dot r=max(1, 2)}}{{id}}", "1(2 5)(3 2)1"},
    };
    for (const auto& one : cases) EXPECT_EQ(Fill(one.text, {{"w", 10.0}, {"kind", "food"}}), one.filled) << one.text;
}

TEST(StencilTest, TellsWhereItIsWrong) {
    const struct {
        const char *text, *message;
    } cases[] = {
        {"\n{{depth}}", "test:2: nothing is called \"depth\""},
        {"{{glyph('laef')}}", "test:1: no glyph is called \"laef\""},
        {"{{if 1}}\n", "test:1: {{if 1}} without {{end}}"},
        {"a{{end}}", "test:1: {{end}} without a beginning"},
        {"{{ 1 + }}", "test:1: missing value"},
        {"\n\n{{use circle}}", "test:3: no stencil is called \"circle\""},
        {"{{use test}}", "use each other without end"},
        {"{{1 + 'a'}}", "\"a\" is no number"},
    };
    for (const auto& one : cases)
        EXPECT_THAT([&] { Fill(one.text); }, ThrowsMessage<StencilError>(HasSubstr(one.message))) << one.text;
}

}  // namespace
}  // namespace duskvale::pack
