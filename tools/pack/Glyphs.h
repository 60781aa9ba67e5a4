#pragma once
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace duskvale::pack {

class Report;

// The drawings of an icon set by name, and those of a folder of our own, without colours, each on a 512 x 512 canvas.
std::map<std::string, std::string, std::less<>> ReadGlyphs(const std::filesystem::path& file,
                                                           const std::filesystem::path& ownFolder, Report& report);

// The closed lines that a glyph is made of, each as a path of its own: the first is mostly its outline, others are
// holes.
std::vector<std::string> ContoursOf(std::string_view glyph);

}  // namespace duskvale::pack
