#pragma once
#include <string>
#include <vector>

namespace duskvale {

// A named colour of descriptions: these seven are all there are.
struct RemarkTextColor {
    // "#" and six hexadecimal digits.
    const char* str;
    // Written as plain text, without a colour tag.
    bool isText;

    static const RemarkTextColor Text;
    static const RemarkTextColor White;
    static const RemarkTextColor Special;
    static const RemarkTextColor Buff;
    static const RemarkTextColor Nerf;
    static const RemarkTextColor Strong;
    static const RemarkTextColor Other;
};

inline constexpr RemarkTextColor RemarkTextColor::Text{"#000000", true};
inline constexpr RemarkTextColor RemarkTextColor::White{"#FFFFFF", true};
inline constexpr RemarkTextColor RemarkTextColor::Special{"#33CCFF", false};
inline constexpr RemarkTextColor RemarkTextColor::Buff{"#33FF99", false};
inline constexpr RemarkTextColor RemarkTextColor::Nerf{"#FF6666", false};
inline constexpr RemarkTextColor RemarkTextColor::Strong{"#FFCC33", false};
inline constexpr RemarkTextColor RemarkTextColor::Other{"#FFCC33", false};

// A piece of a description.
struct ColorText {
    ColorText(std::string text) : Val(std::move(text)) {}
    ColorText(const char* text) : Val(text) {}
    ColorText(int number) : Val(std::to_string(number)), IsNum(true) {}
    ColorText(std::string text, const RemarkTextColor& color) : Val(std::move(text)), Color(&color) {}
    ColorText(const char* text, const RemarkTextColor& color) : Val(text), Color(&color) {}
    ColorText(int number, const RemarkTextColor& color) : Val(std::to_string(number)), Color(&color), IsNum(true) {}

    std::string Val;
    // Null: the description's own colour.
    const RemarkTextColor* Color = nullptr;
    bool IsNum = false;
};

using ColorTexts = std::vector<ColorText>;

}  // namespace duskvale
