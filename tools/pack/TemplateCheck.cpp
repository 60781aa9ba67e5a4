#include "tools/pack/TemplateCheck.h"

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>

#include "engine/assets/Components.h"
#include "engine/assets/NamedAssets.h"
#include "engine/assets/Template.h"
#include "engine/assets/TemplateText.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Object.h"
#include "game/framework/Components.h"
#include "tools/pack/Report.h"
#include "tools/pack/Store.h"
#include "tools/pack/TemplateBundle.h"

namespace duskvale::pack {
namespace {

using engine::Json;

// Names are checked where they are written; here, every one is good.
class AnyAssets : public engine::NamedAssets {
  public:
    engine::SpritePtr FindSprite(std::string_view) override { return sprite_; }
    engine::MaterialPtr FindMaterial(std::string_view) override { return material_; }
    engine::SpritePtr MissingSprite() override { return sprite_; }

  private:
    engine::SpritePtr sprite_ = std::make_shared<engine::Sprite>();
    engine::MaterialPtr material_ = std::make_shared<engine::Material>();
};

void LeaveOutGameClasses(Json& object) {
    if (!object.is_object()) return;
    if (const auto parts = object.find("parts"); parts != object.end() && parts->is_object()) {
        for (auto part = parts->begin(); part != parts->end();) {
            const bool isKnown = part.key() == engine::linesKey || engine::Components::Make(part.key());
            part = isKnown ? std::next(part) : parts->erase(part);
        }
    }
    if (const auto children = object.find("children"); children != object.end() && children->is_array())
        for (Json& child : *children) LeaveOutGameClasses(child);
}

void NotePieces(const Json& object, std::set<std::string>& pieces) {
    if (!object.is_object()) return;
    if (const auto use = object.find("use"); use != object.end() && use->is_string()) pieces.insert(*use);
    if (const auto children = object.find("children"); children != object.end())
        for (const Json& child : *children) NotePieces(child, pieces);
}

}  // namespace

void BuildTemplates(const std::vector<PackedTemplate>& templates, Report& report) {
    AddFrameworkComponents();
    engine::Log::SetReceiver([&](engine::LogKind kind, const std::string& text, const std::string&) {
        if (kind == engine::LogKind::Error || kind == engine::LogKind::Exception) report.Error(text);
    });
    std::map<std::string, Json, std::less<>> sources;
    for (const PackedTemplate& one : templates) {
        engine::Log::Guard([&] {
            Json& source = sources[one.name] = engine::ParseTemplate(one.text, one.file.string());
            LeaveOutGameClasses(source);
        });
    }
    const auto find = [&](std::string_view name) -> const Json* {
        const auto found = sources.find(name);
        return found == sources.end() ? nullptr : &found->second;
    };
    AnyAssets assets;
    std::set<std::string> pieces;
    for (const auto& [name, source] : sources) NotePieces(source, pieces);
    for (const auto& [name, source] : sources) {
        if (pieces.contains(name)) continue;  // built with those that use it: it may point at what stands around it
        bool complete = true;
        engine::Log::Guard([&] { engine::BuildTemplate(engine::JoinPieces(source, find, complete), assets); },
                           name + ": ");
    }
    engine::Log::SetReceiver({});
}

void CheckMaterials(const std::filesystem::path& path, const std::set<std::string>& sprites, Report& report) {
    const SourceFile file = SourceFile::Read(path, report);
    const Json materials = file.Parse(report);
    for (const auto& [name, material] : materials.items()) {
        const int line = file.LineOfMember(name);
        const auto error = [&, &name = name](const std::string& what) {
            report.Error(path, line, "material \"" + name + "\": " + what);
        };
        if (!material.is_object() || !material.value("shader", Json()).is_string()) {
            error("needs a \"shader\"");
            continue;
        }
        for (const auto& [member, value] : material.items())
            if (member != "shader" && member != "values") error("there is no member \"" + member + "\"");
        const std::string shader = material["shader"];
        // Without a file it only adds its colour to what is behind.
        const std::optional<std::string> text = ReadFile(path.parent_path() / (shader + ".frag"));
        if (!text && shader != "additive") error("there is no shader \"" + shader + "\"");
        const Json values = material.value("values", Json::object());
        for (const auto& [key, value] : values.items()) {
            if (text && text->find(" " + key + ";") == std::string::npos)
                error("the shader does not read \"" + key + "\"");
            const bool isNumbers = value.is_array() && value.size() >= 2 && value.size() <= 4 &&
                                   std::all_of(value.begin(), value.end(), std::mem_fn(&Json::is_number));
            const bool isName = value.is_string() && (value.get<std::string>().starts_with('#') ||
                                                      sprites.contains(value.get<std::string>()));
            if (!value.is_number() && !isNumbers && !isName) error("\"" + key + "\" can't be " + value.dump());
        }
    }
}

}  // namespace duskvale::pack
