#include "tools/pack/Packer.h"

#include <algorithm>
#include <functional>
#include <map>
#include <set>
#include <vector>

#include "engine/assets/BundleFiles.h"
#include "engine/base/Json.h"
#include "tools/pack/Glyphs.h"
#include "tools/pack/Parallel.h"
#include "tools/pack/Report.h"
#include "tools/pack/SoundBundle.h"
#include "tools/pack/SpriteBundle.h"
#include "tools/pack/Store.h"
#include "tools/pack/Tables.h"
#include "tools/pack/TemplateBundle.h"
#include "tools/pack/TemplateCheck.h"

namespace duskvale::pack {
namespace {

namespace fs = std::filesystem;
using engine::Json;

struct BundlePlan {
    std::string name;
    Json plan;  // its entry in bundles.json
    std::vector<SpriteRecipe> sprites;
    std::vector<fs::path> templateFiles, texts;
    std::vector<PackedTemplate> templates;
};

std::vector<fs::path> FilesBelow(const fs::path& folder, const std::string& extension) {
    std::vector<fs::path> files;
    if (!fs::exists(folder)) return files;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (entry.is_regular_file() && (extension.empty() || entry.path().extension() == extension))
            files.push_back(entry.path());
    }
    std::sort(files.begin(), files.end());
    return files;
}

// Copies text files into the bundle and returns their names with their places.
Json WriteTexts(const std::vector<fs::path>& files, const std::string& kind, const fs::path& folder) {
    Json index = Json::object();
    for (const fs::path& file : files) {
        const fs::path place = fs::path(kind) / file.filename();
        WriteFile(folder / place, ReadFile(file).value_or(""));
        index[file.stem().string()] = place.string();
    }
    return index;
}

// Of all that the game reads when it loads the bundle, so that it notices damage.
void WriteSums(const Json& index, const fs::path& folder) {
    Json sums = Json::object();
    const auto add = [&](const std::string& file) {
        sums[file] = engine::BundleFiles::Sum(ReadFile(folder / file).value_or(""));
    };
    add("index.json");
    const Json none = Json::object();
    const Json sprites = index.value("sprites", none);
    for (const Json& page : sprites.value("pages", Json::array()))
        add(page.is_object() ? page.at("later").get<std::string>() : page.get<std::string>());
    for (const char* kind : {"texts", "templates"}) {
        for (const Json& file : index.value(kind, none)) add(file.get<std::string>());
    }
    WriteFile(folder / engine::BundleFiles::sumsFile, sums.dump());
}

class Packing {
  public:
    Packing(const PackOptions& options, Report& report)
        : options_(options), report_(report), store_(options.out / ".store") {}

    void Run() {
        ReadPlans();
        if (bundles_.empty()) return;
        std::vector<const SpriteRecipe*> all;
        for (const BundlePlan& bundle : bundles_) {
            for (const SpriteRecipe& sprite : bundle.sprites) all.push_back(&sprite);
        }
        DrawSprites(all, store_, report_);
        WriteTexts(FilesBelow(options_.content / "shaders", ""), "shaders", options_.out);
        CheckNames(all);
        // What the server hands out; the game itself loads it from there.
        if (fs::exists(options_.content / "tables"))
            WriteFile(options_.out / "config.json", ReadTables(options_.content, names_, report_).dump());
        ParallelFor(bundles_.size(), [&](size_t i) {
            try {
                Write(bundles_[i]);
            } catch (const std::exception& error) {
                report_.Error(options_.content / "bundles.json", 1,
                              "bundle \"" + bundles_[i].name + "\": " + error.what());
            }
        });
        if (!report_.failed()) store_.Sweep();
    }

  private:
    void ReadPlans() {
        const fs::path art = options_.content / "art";
        StencilBook book;
        book.SetGlyphs(ReadGlyphs(options_.glyphs, art / "glyphs", report_));
        book.LoadFolder(art / "stencils", report_);
        if (report_.failed()) return;  // else every sprite would miss them
        const Palettes palettes = ReadPalettes(art / "kinds.json", report_);

        const SourceFile file = SourceFile::Read(options_.content / "bundles.json", report_);
        const Json plans = file.Parse(report_);
        for (const auto& [name, plan] : plans.items()) {
            bundles_.push_back({name, plan, {}, {}, {}, {}});
            CheckPlan(file, name, bundles_.back().plan);
        }
        ParallelFor(bundles_.size(), [&](size_t i) {
            BundlePlan& bundle = bundles_[i];
            std::set<std::string> names;
            for (const Json& table : bundle.plan.value("sprites", Json::array())) {
                const fs::path path = art / "sprites" / (table.get<std::string>() + ".json");
                for (SpriteRecipe& sprite :
                     ReadSpriteTable(path, bundle.plan.value("scale", 2.0), book, palettes, report_)) {
                    if (names.insert(sprite.name).second)
                        bundle.sprites.push_back(std::move(sprite));
                    else
                        report_.Error(sprite.file, sprite.line,
                                      "sprite \"" + sprite.name + "\" is already in the bundle");
                }
            }
            if (bundle.plan.contains("templates")) {
                bundle.templateFiles =
                    FilesBelow(options_.content / bundle.plan["templates"].get<std::string>(), ".json");
                bundle.templates = ReadTemplates(bundle.templateFiles, report_);
            }
            if (bundle.plan.contains("texts"))
                bundle.texts = FilesBelow(options_.content / bundle.plan["texts"].get<std::string>(), "");
        });
    }

    // A wrong member is reported and left out.
    void CheckPlan(const SourceFile& file, const std::string& bundle, Json& plan) {
        const int line = file.LineOfMember(bundle);
        const auto isListOfNames = [](const Json& value) {
            return value.is_array() && std::all_of(value.begin(), value.end(), std::mem_fn(&Json::is_string));
        };
        const Json given = plan;
        for (const auto& [member, value] : given.items()) {
            const bool isRight = member == "sprites" || member == "sounds" ? isListOfNames(value)
                                 : member == "templates" || member == "texts"
                                     ? value.is_string() && fs::exists(options_.content / value.get<std::string>())
                                 : member == "single" || member == "apart" ? value.is_boolean()
                                 : member == "scale" ? value.is_number() && value > 0 && value <= mostScale
                                                     : false;
            if (isRight) continue;
            report_.Error(file.path, file.LineOfMember(member, line),
                          "bundle \"" + bundle + "\": \"" + member + "\" is unknown or out of range: " + value.dump());
            plan.erase(member);
        }
    }

    void CheckNames(const std::vector<const SpriteRecipe*>& all) {
        std::set<std::string>& sprites = names_["sprite"];
        std::set<std::string>& templates = names_["template"];
        for (const SpriteRecipe* sprite : all) sprites.insert(sprite->name);
        for (const BundlePlan& bundle : bundles_) {
            for (const Json& table : bundle.plan.value("sounds", Json::array())) {
                const Json sounds = SourceFile::Read(SoundTable(table), report_).Parse(report_);
                for (const auto& [name, recipe] : sounds.items()) names_["sound"].insert(name);
            }
            for (const PackedTemplate& one : bundle.templates) {
                if (!templates.insert(one.name).second)
                    report_.Error(options_.content / "templates", 1, "two templates are called \"" + one.name + "\"");
            }
        }
        for (const BundlePlan& bundle : bundles_) CheckTemplates(bundle.templateFiles, templates, sprites, report_);
        const fs::path materials = options_.content / "shaders" / "materials.json";
        if (fs::exists(materials)) CheckMaterials(materials, sprites, report_);
        if (report_.failed()) return;  // all that a template names is there now
        std::vector<PackedTemplate> every;
        for (const BundlePlan& bundle : bundles_)
            every.insert(every.end(), bundle.templates.begin(), bundle.templates.end());
        BuildTemplates(every, report_);
    }

    void Write(const BundlePlan& bundle) {
        if (bundle.plan.value("single", false)) return WritePictures(bundle.sprites, options_.out / "pictures", store_);
        const fs::path folder = options_.out / "bundles" / bundle.name;
        Json index = Json::object();
        if (!bundle.sprites.empty()) index["sprites"] = Sprites(bundle, folder);
        for (const PackedTemplate& one : bundle.templates) {
            const std::string place = "templates/" + one.name + ".json";
            WriteFile(folder / place, one.text);
            index["templates"][one.name] = place;
        }
        if (!bundle.texts.empty()) index["texts"] = WriteTexts(bundle.texts, "texts", folder);
        if (bundle.plan.contains("sounds")) {
            std::vector<fs::path> tables;
            for (const Json& table : bundle.plan["sounds"]) tables.push_back(SoundTable(table));
            index["sounds"] = WriteSounds(tables, folder, store_, report_);
        }
        WriteFile(folder / "index.json", index.dump());
        WriteSums(index, folder);
    }

    fs::path SoundTable(const std::string& name) const { return options_.content / "sound" / (name + ".json"); }

    // The pages are written only when one of their sprites has changed; the store remembers their index.
    Json Sprites(const BundlePlan& bundle, const fs::path& folder) {
        const bool apart = bundle.plan.value("apart", false);
        std::string recipe = apart ? "pages 4 apart" : "pages 4";
        for (const SpriteRecipe& sprite : bundle.sprites) {
            recipe += Fingerprint({sprite.name, sprite.svg, Json(sprite.border).dump(), Json(sprite.scale).dump(),
                                   Json(sprite.width).dump(), Json(sprite.height).dump()});
        }
        const std::string key = Fingerprint({bundle.name, recipe});
        if (const auto known = store_.Get(key); known && fs::exists(folder / "page0.pixels"))
            return Json::parse(*known);
        Json index = WriteSprites(bundle.sprites, folder, store_, apart);
        if (!report_.failed()) store_.Put(key, index.dump());
        return index;
    }

    const PackOptions& options_;
    Report& report_;
    Store store_;
    std::vector<BundlePlan> bundles_;
    NamesByKind names_;
};

}  // namespace

void PackContent(const PackOptions& options, Report& report) {
    Packing(options, report).Run();
}

}  // namespace duskvale::pack
