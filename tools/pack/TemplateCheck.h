#pragma once
#include <filesystem>
#include <set>
#include <string>
#include <vector>

namespace duskvale::pack {

class Report;
struct PackedTemplate;

// Builds every template as the game would, and reports what goes wrong. Parts of classes that only the game has are
// left out; its own tests build them.
void BuildTemplates(const std::vector<PackedTemplate>& templates, Report& report);

// Reports materials whose shader or sprites don't exist, and values that their shader does not read.
void CheckMaterials(const std::filesystem::path& file, const std::set<std::string>& sprites, Report& report);

}  // namespace duskvale::pack
