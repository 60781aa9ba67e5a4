#include "tools/pack/TemplateBundle.h"

#include "engine/base/Json.h"
#include "tools/pack/Report.h"

namespace duskvale::pack {
namespace {

using engine::Json;

// Looks at every `"member": "name"` of the file.
void CheckNames(const SourceFile& file, const std::string& member, const std::string& what,
                const std::set<std::string>& known, Report& report) {
    const std::string quoted = '"' + member + '"';
    for (size_t at = file.text.find(quoted); at != std::string::npos; at = file.text.find(quoted, at + 1)) {
        const size_t colon = file.text.find_first_not_of(" \t\r\n", at + quoted.size());
        if (colon == std::string::npos || file.text[colon] != ':') continue;
        const size_t open = file.text.find_first_not_of(" \t\r\n", colon + 1);
        if (open == std::string::npos || file.text[open] != '"') continue;
        const std::string name = file.text.substr(open + 1, file.text.find('"', open + 1) - open - 1);
        // A "$parameter" is checked where it is given.
        if (!name.empty() && name.find('$') == std::string::npos && !known.contains(name))
            report.Error(file.path, file.LineAt(at), "no " + what + " is called \"" + name + "\"");
    }
}

}  // namespace

std::vector<PackedTemplate> ReadTemplates(const std::vector<std::filesystem::path>& files, Report& report) {
    std::vector<PackedTemplate> templates;
    for (const auto& path : files) {
        const SourceFile file = SourceFile::Read(path, report);
        const Json whole = file.Parse(report);
        if (whole.is_null()) continue;
        if (!whole.contains("templates")) {
            templates.push_back({path.stem().string(), file.text, path});
            continue;
        }
        for (const auto& [member, value] : whole.items())
            if (member != "templates")
                report.Error(path, file.LineOfMember(member), "\"" + member + "\" stands beside the templates");
        int line = 1;
        for (const auto& [name, one] : whole["templates"].items()) {
            line = file.LineOfMember(name, line);
            templates.push_back({name, std::string(static_cast<size_t>(line - 1), '\n') + one.dump(), path});
        }
    }
    return templates;
}

void CheckTemplates(const std::vector<std::filesystem::path>& files, const std::set<std::string>& templates,
                    const std::set<std::string>& sprites, Report& report) {
    for (const auto& path : files) {
        const SourceFile file = SourceFile::Read(path, report);
        CheckNames(file, "use", "template", templates, report);
        for (const char* member : {"sprite", "shapeSprite", "speck"})
            CheckNames(file, member, "sprite", sprites, report);
    }
}

}  // namespace duskvale::pack
