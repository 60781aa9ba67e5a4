/*
 * Converts between UTF-8 and code points and puts U+FFFD for what is malformed. TakeCodePoint
 * removes at least one byte a call, so loops over it come to an end. ValidUtf8 decodes and encodes
 * again, but returns plain ASCII as it is.
 */
#include "engine/base/Utf8.h"

#include <algorithm>

namespace engine {
namespace {

constexpr char32_t replacement = 0xFFFD;

void WriteOne(std::string& text, char32_t point) {
    if (point < 0x80) {
        text.push_back(static_cast<char>(point));
        return;
    }
    int following = point < 0x800 ? 1 : point < 0x10000 ? 2 : 3;
    // The lead byte holds the length mark and the top bits. U+20AC has two following bytes: 0xE0 |
    // 0x02 is 0xE2, then come 0x82 and 0xAC.
    text.push_back(static_cast<char>((0xFF00 >> (following + 1) & 0xFF) | point >> (6 * following)));
    while (following-- > 0) text.push_back(static_cast<char>(0x80 | (point >> (6 * following) & 0x3F)));
}

}  // namespace

// Moves on over as much of a malformed sequence as could have begun a good one.
char32_t TakeCodePoint(std::string_view& text) {
    // The text must not be empty here.
    auto lead = static_cast<unsigned char>(text[0]);
    text.remove_prefix(1);
    if (lead < 0x80) return lead;
    // C0 and C1 could begin only overlong forms, and F5 and above would pass U+10FFFF.
    int following = lead >= 0xC2 && lead <= 0xDF   ? 1
                    : lead >= 0xE0 && lead <= 0xEF ? 2
                    : lead >= 0xF0 && lead <= 0xF4 ? 3
                                                   : 0;
    if (following == 0) return replacement;
    char32_t point = lead & (0x3F >> following);
    // The second byte's range keeps out overlong forms, surrogates and what lies beyond U+10FFFF.
    unsigned char low = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
    unsigned char high = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
    for (; following > 0; --following, low = 0x80, high = 0xBF) {
        if (text.empty()) return replacement;
        auto byte = static_cast<unsigned char>(text[0]);
        // The unfitting byte stays in the text, since it may begin a good character: E2 41 reads
        // as U+FFFD, then "A".
        if (byte < low || byte > high) return replacement;
        point = point << 6 | (byte & 0x3F);
        text.remove_prefix(1);
    }
    return point;
}

std::u32string Utf8ToCodePoints(std::string_view text) {
    std::u32string points;
    // A byte gives at most one code point, so this is enough room.
    points.reserve(text.size());
    while (!text.empty()) points.push_back(TakeCodePoint(text));
    return points;
}

std::string CodePointsToUtf8(std::u32string_view points) {
    std::string text;
    text.reserve(points.size());
    for (char32_t point : points) WriteOne(text, point);
    return text;
}

std::string ValidUtf8(std::string text) {
    bool isAscii = std::all_of(text.begin(), text.end(), [](char c) { return static_cast<signed char>(c) >= 0; });
    return isAscii ? text : CodePointsToUtf8(Utf8ToCodePoints(text));
}

}  // namespace engine
