#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/Geometry.h"

namespace engine {

// One character of a rich text with the style that the tags around it gave.
struct Letter {
    char32_t code;
    float size;
    bool bold;
    std::optional<Color> color;  // none: the text's own
};

// <color=#RGB|#RRGGBB|#RRGGBBAA|name>, <size=N> and <b>, each until its closing tag or the text's end; values may be
// quoted. What is no such tag is shown as it stands.
void ReadMarkup(std::string_view text, float size, bool bold, std::vector<Letter>& letters);

}  // namespace engine
