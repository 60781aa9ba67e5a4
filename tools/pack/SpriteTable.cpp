#include "tools/pack/SpriteTable.h"

#include <regex>
#include <set>

#include "engine/base/Json.h"
#include "tools/pack/Expression.h"
#include "tools/pack/Report.h"

namespace duskvale::pack {
namespace {

using engine::Json;

Value ToValue(const Json& json) {
    if (json.is_string()) return json.get<std::string>();
    if (json.is_boolean()) return json.get<bool>() ? 1.0 : 0.0;
    if (json.is_number()) return json.get<double>();
    throw StencilError("a value must be a number, a text or yes/no, not " + json.dump());
}

class TableReader {
  public:
    TableReader(double scale, const StencilBook& book, const Palettes& palettes, Report& report)
        : scale_(scale), book_(book), palettes_(palettes), report_(report) {}

    void ReadGroup(const SourceFile& file, const Json& group, int line) {
        const Json sprites = group.value("sprites", Json::object());
        if (!sprites.is_string()) return ReadSprites(file, group, sprites, line);
        const SourceFile other =
            SourceFile::Read((file.path.parent_path() / sprites.get<std::string>()).lexically_normal(), report_);
        ReadSprites(other, group, other.Parse(report_), 1);
    }

    std::vector<SpriteRecipe> recipes;

  private:
    void ReadSprites(const SourceFile& file, const Json& group, const Json& sprites, int line) {
        const std::regex match(group.value("match", ".*"));
        for (const auto& [name, own] : sprites.items()) {
            if (!std::regex_match(name, match)) continue;
            line = file.LineOfMember(name, line);
            Json merged = group;
            merged.erase("sprites");
            if (own.is_string())
                merged["glyph"] = own;
            else
                merged.update(own);
            const int count = merged.value("count", 0);
            const std::string full = merged.value("prefix", "") + name + merged.value("suffix", "");
            if (count == 0) Add(file, line, full, merged);
            for (int n = merged.value("first", 1), last = n + count; n < last; ++n) {
                merged["n"] = n;
                Add(file, line, full + std::to_string(n), merged);
            }
        }
    }

    void Add(const SourceFile& file, int line, const std::string& name, const Json& merged) {
        try {
            SpriteRecipe recipe;
            recipe.name = name;
            recipe.file = file.path;
            recipe.line = line;
            recipe.scale = merged.value("scale", scale_);
            const Json& size = merged.at("size");
            recipe.width = size.at(0);
            recipe.height = size.at(1);
            constexpr double mostPixels = 4096;
            if (!(recipe.scale > 0 && recipe.scale <= mostScale))
                throw StencilError("scale " + ToText(recipe.scale) + " is out of range");
            for (const double side : {recipe.width, recipe.height})
                if (!(side > 0 && side * recipe.scale <= mostPixels))
                    throw StencilError("size " + size.dump() + " is out of range");
            if (merged.contains("border")) recipe.border = merged["border"].get<std::array<double, 4>>();

            Values values;
            const std::string kind = merged.value("kind", "plain");
            const auto palette = palettes_.find(kind);
            if (palette == palettes_.end()) throw StencilError("no kind is called \"" + kind + "\"");
            values = palette->second;
            for (const auto& [key, value] : merged.items()) {
                if (key != "size" && key != "border") values[key] = ToValue(value);
            }
            values["w"] = recipe.width;
            values["h"] = recipe.height;
            values["name"] = name;
            const std::string stencil = merged.at("stencil");
            recipe.svg = book_.Fill(stencil, values);
            CheckMembers(stencil, merged);
            recipes.push_back(std::move(recipe));
        } catch (const std::exception& error) {
            if (!book_.Tell(error.what(), report_))
                report_.Error(file.path, line, "sprite \"" + name + "\": " + error.what());
        }
    }

    void CheckMembers(const std::string& stencil, const Json& merged) const {
        static const std::set<std::string> known = {"stencil", "size",   "border", "scale", "kind", "match",
                                                    "prefix",  "suffix", "count",  "first", "n",    "glyph"};
        for (const auto& [member, value] : merged.items())
            if (!known.contains(member) && !book_.Reads(stencil, member))
                throw StencilError("the stencil \"" + stencil + "\" has no value \"" + member + "\"");
    }

    double scale_;
    const StencilBook& book_;
    const Palettes& palettes_;
    Report& report_;
};

}  // namespace

Palettes ReadPalettes(const std::filesystem::path& file, Report& report) {
    Palettes palettes;
    const Json kinds = SourceFile::Read(file, report).Parse(report);
    for (const auto& [kind, colors] : kinds.items()) {
        for (const auto& [name, color] : colors.items()) palettes[kind][name] = ToValue(color);
    }
    return palettes;
}

std::vector<SpriteRecipe> ReadSpriteTable(const std::filesystem::path& path, double scale, const StencilBook& book,
                                          const Palettes& palettes, Report& report) {
    const SourceFile file = SourceFile::Read(path, report);
    TableReader reader(scale, book, palettes, report);
    int line = 1;
    for (const auto& group : file.Parse(report)) {
        line = file.LineOfMember("sprites", line);
        reader.ReadGroup(file, group, line);
        ++line;
    }
    return std::move(reader.recipes);
}

}  // namespace duskvale::pack
