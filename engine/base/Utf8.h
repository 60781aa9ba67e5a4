#pragma once
#include <string>
#include <string_view>

namespace engine {

// Takes the first character of a text that has some. A malformed sequence reads as one U+FFFD.
char32_t TakeCodePoint(std::string_view& text);

// The text as code points; each malformed sequence becomes U+FFFD.
std::u32string Utf8ToCodePoints(std::string_view text);
std::string CodePointsToUtf8(std::u32string_view text);

// The same text with U+FFFD in place of what is malformed.
std::string ValidUtf8(std::string text);

}  // namespace engine
