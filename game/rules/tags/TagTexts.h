#pragma once
#include <string>

#include "game/data/ColorText.h"

namespace duskvale {

// A number in a tag's description, which is "x" when there is nothing to tell. It keeps showing in books, where
// number pieces show as "*".
inline ColorText TextOrX(int number, const RemarkTextColor& color) {
    return {number <= 0 ? std::string("x") : std::to_string(number), color};
}

// The same as a number piece.
inline ColorText NumberOrX(int number, const RemarkTextColor& color) {
    return number <= 0 ? ColorText("x", color) : ColorText(number, color);
}

}  // namespace duskvale
