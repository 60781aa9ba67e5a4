#pragma once
#include <array>
#include <filesystem>
#include <string>
#include <vector>

#include "tools/pack/Stencil.h"

namespace duskvale::pack {

class Report;

// Pixels a canvas unit. More is a slip of the pen, and would take all memory.
constexpr double mostScale = 8;

// One sprite, ready to be drawn.
struct SpriteRecipe {
    std::string name;
    std::filesystem::path file;  // where it is written, for messages
    int line = 1;
    std::string svg;
    double width = 0, height = 0;    // canvas units
    double scale = 2;                // pixels a unit
    std::array<double, 4> border{};  // left, top, right, bottom
};

// The colours of every kind of card and button, by kind and name.
using Palettes = std::map<std::string, Values, std::less<>>;
Palettes ReadPalettes(const std::filesystem::path& file, Report& report);

// Reads a table of sprites: an array of groups, each with the values that its sprites share.
//   {"stencil": "figure", "size": [104, 104], "kind": "food", "sprites": {"apple": "shiny-apple",
//                                                                         "stew": {"glyph": "hot-meal", "kind":
//                                                                         "boss"}}}
// A text stands for {"glyph": text}. "sprites" may also name another file that holds such a map, of which "match", a
// regular expression, picks some. "prefix" and "suffix" go around the names. "count" makes numbered sprites, whose
// stencil reads their number as {{n}}.
std::vector<SpriteRecipe> ReadSpriteTable(const std::filesystem::path& file, double scale, const StencilBook& book,
                                          const Palettes& palettes, Report& report);

}  // namespace duskvale::pack
