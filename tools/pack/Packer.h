#pragma once
#include <filesystem>
#include <string>

namespace duskvale::pack {

class Report;

struct PackOptions {
    std::filesystem::path content;  // the folder of recipes
    std::filesystem::path out;      // where the bundles go
    std::filesystem::path glyphs;   // the icon set's JSON file
};

// Turns the content folder into what the game loads. Unchanged recipes cost nothing but a look at them.
// Problems go to the report; what could be made is made all the same.
void PackContent(const PackOptions& options, Report& report);

}  // namespace duskvale::pack
