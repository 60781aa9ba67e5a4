#pragma once
#include <filesystem>
#include <map>
#include <string>

namespace duskvale::pack {

class Report;

// The drawings of an icon set by name, without colours of their own, each on a 512 x 512 canvas.
std::map<std::string, std::string, std::less<>> ReadGlyphs(const std::filesystem::path& file, Report& report);

}  // namespace duskvale::pack
