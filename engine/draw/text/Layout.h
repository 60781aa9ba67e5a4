#pragma once
#include <vector>

#include "engine/draw/text/Markup.h"

namespace engine {

// Where the letters of a text stand. Pens start at the upper left corner of the text's block; y downwards.
struct Layout {
    struct Placed {
        const Letter* letter;
        float x, baseline;
        int line;
    };
    struct Line {
        float width, top, height;
    };
    std::vector<Placed> letters;  // spaces and line breaks left out
    std::vector<Line> lines;
    float width = 0, height = 0;

    // Lines are broken at `maxWidth`, or only at line breaks where that is 0. All sizes are multiplied by `scale`.
    void Place(const std::vector<Letter>& text, float maxWidth, float lineSpacing, float scale);
};

}  // namespace engine
