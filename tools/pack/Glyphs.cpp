#include "tools/pack/Glyphs.h"

#include "engine/base/Json.h"
#include "tools/pack/Report.h"

namespace duskvale::pack {

std::map<std::string, std::string, std::less<>> ReadGlyphs(const std::filesystem::path& file, Report& report) {
    std::map<std::string, std::string, std::less<>> glyphs;
    const engine::Json set = SourceFile::Read(file, report).Parse(report);
    if (!set.contains("icons")) return glyphs;
    const std::string own = " fill=\"currentColor\"";
    for (const auto& [name, icon] : set["icons"].items()) {
        std::string body = icon.value("body", "");
        for (size_t at = body.find(own); at != std::string::npos; at = body.find(own, at)) body.erase(at, own.size());
        glyphs.emplace(name, std::move(body));
    }
    return glyphs;
}

}  // namespace duskvale::pack
