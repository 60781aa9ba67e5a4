#include "engine/draw/text/Layout.h"

#include <algorithm>
#include <string_view>

#include "engine/draw/text/Fonts.h"

namespace engine {
namespace {

// Of a letter's size: the height of a line, and how far its baseline lies below the line's top.
constexpr float lineHeight = 1.2f, ascent = 0.98f;
constexpr char32_t noBreakSpace = 0xa0;

bool IsIdeograph(char32_t c) {
    return (c >= 0x2e80 && c < 0xd7a4) || (c >= 0xf900 && c < 0xfb00) || (c >= 0xff00 && c < 0xff61) || c >= 0x20000;
}

// Signs that may not begin or end a line.
bool StaysWithPrevious(char32_t c) {
    return std::u32string_view(U"，。！？；：、”’）】》〉」』…—％·,.!?;:)]}%").find(c) != std::u32string_view::npos;
}
bool StaysWithNext(char32_t c) {
    return std::u32string_view(U"“‘（【《〈「『([{").find(c) != std::u32string_view::npos;
}

bool MayBreakBetween(char32_t before, char32_t after) {
    if (before == ' ') return after != ' ';
    if (before == noBreakSpace || after == noBreakSpace || after == ' ') return false;
    if (StaysWithPrevious(after) || StaysWithNext(before)) return false;
    return IsIdeograph(before) || IsIdeograph(after) || before == '-';
}

}  // namespace

void Layout::Place(const std::vector<Letter>& text, float maxWidth, float lineSpacing, float scale) {
    letters.clear();
    lines.clear();
    width = height = 0;
    Fonts& fonts = Fonts::Get();
    const auto advance = [&](const Letter& letter) {
        return fonts.Advance(letter.code, letter.bold) * letter.size * scale;
    };
    const float limit = maxWidth * 1.0001f + 0.01f;  // a text fits the width that was measured for it

    for (size_t begin = 0; begin < text.size() || (begin == text.size() && begin && text[begin - 1].code == '\n');) {
        // As far as the line reaches: to its break, or to the last place where it may be broken.
        size_t end = begin, next = 0, lastBreak = 0;
        float pen = 0;
        for (; end < text.size() && text[end].code != '\n'; ++end) {
            if (end > begin && MayBreakBetween(text[end - 1].code, text[end].code)) lastBreak = end;
            pen += advance(text[end]);
            if (maxWidth > 0 && pen > limit && text[end].code != ' ' && end > begin) break;
        }
        if (end < text.size() && text[end].code != '\n') {
            if (lastBreak) end = lastBreak;
            next = end;
        } else {
            next = end + 1;
        }

        Line line{0, height, 0};
        for (size_t i = begin; i < end; ++i) line.height = std::max(line.height, text[i].size * scale * lineHeight);
        if (begin == end) line.height = text[std::min(begin, text.size() - 1)].size * scale * lineHeight;
        const float baseline = height + line.height * (ascent / lineHeight);
        pen = 0;
        for (size_t i = begin; i < end; ++i) {
            const bool space = text[i].code == ' ' || text[i].code == noBreakSpace;
            if (!space) letters.push_back({&text[i], pen, baseline, static_cast<int>(lines.size())});
            pen += advance(text[i]);
            if (text[i].code != ' ') line.width = pen;  // spaces at a line's end have no width
        }
        lines.push_back(line);
        width = std::max(width, line.width);
        height += line.height * lineSpacing;
        begin = next;
    }
    // The space between lines does not follow the last one.
    if (!lines.empty()) height = lines.back().top + lines.back().height;
}

}  // namespace engine
