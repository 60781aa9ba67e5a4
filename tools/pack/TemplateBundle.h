#pragma once
#include <filesystem>
#include <set>
#include <string>
#include <vector>

#include "engine/base/JsonFwd.h"

namespace duskvale::pack {

class Report;

// One template as the game will find it.
struct PackedTemplate {
    std::string name, text;
    std::filesystem::path file;
};

// Reads template files. A file is one template with the file's name, or {"templates": {name: template, ...}}.
// Each text keeps its first line where it was in its file, so that messages name the right one.
std::vector<PackedTemplate> ReadTemplates(const std::vector<std::filesystem::path>& files, Report& report);

// Reports templates that use pieces, or show sprites, that don't exist.
void CheckTemplates(const std::vector<std::filesystem::path>& files, const std::set<std::string>& templates,
                    const std::set<std::string>& sprites, Report& report);

}  // namespace duskvale::pack
