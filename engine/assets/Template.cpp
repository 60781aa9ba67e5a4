#include "engine/assets/Template.h"

#include <algorithm>
#include <map>
#include <stdexcept>
#include <vector>

#include "engine/assets/Components.h"
#include "engine/assets/Fields.h"
#include "engine/assets/NamedAssets.h"
#include "engine/assets/TemplateText.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/draw/Image.h"
#include "engine/scene/Object.h"

namespace engine {
namespace {

struct Anchors {
    Vec2 min, max;
};

const std::map<std::string, Anchors, std::less<>> anchorNames = {
    {"center", {{0.5f, 0.5f}, {0.5f, 0.5f}}}, {"left", {{0, 0.5f}, {0, 0.5f}}},
    {"right", {{1, 0.5f}, {1, 0.5f}}},        {"top", {{0.5f, 1}, {0.5f, 1}}},
    {"bottom", {{0.5f, 0}, {0.5f, 0}}},       {"top left", {{0, 1}, {0, 1}}},
    {"top right", {{1, 1}, {1, 1}}},          {"bottom left", {{0, 0}, {0, 0}}},
    {"bottom right", {{1, 0}, {1, 0}}},       {"wide", {{0, 0.5f}, {1, 0.5f}}},
    {"wide top", {{0, 1}, {1, 1}}},           {"wide bottom", {{0, 0}, {1, 0}}},
    {"high", {{0.5f, 0}, {0.5f, 1}}},         {"high left", {{0, 0}, {0, 1}}},
    {"high right", {{1, 0}, {1, 1}}},         {"fill", {{0, 0}, {1, 1}}},
};

Anchors ReadAnchors(const Json& json) {
    if (json.is_array() && json.size() == 4)
        return {ReadVec2(Json::array({json[0], json[1]})), ReadVec2(Json::array({json[2], json[3]}))};
    if (json.is_array()) return {ReadVec2(json), ReadVec2(json)};
    if (json.is_string())
        if (const auto found = anchorNames.find(json.get_ref<const std::string&>()); found != anchorNames.end())
            return found->second;
    throw std::invalid_argument("needs [x, y], [left, bottom, right, top] or a name such as \"top left\"");
}

// The lines noted deep in a member would look like members to whoever reads it.
Json WithoutLines(const Json& value) {
    if (!value.is_structured()) return value;
    Json clean = value;
    if (clean.is_object()) clean.erase(linesKey);
    for (Json& each : clean) each = WithoutLines(each);
    return clean;
}

class TemplateBuilder {
  public:
    explicit TemplateBuilder(NamedAssets& assets) : assets_(assets) {}

    std::unique_ptr<Object> Build(const Json& json) {
        auto root = std::make_unique<Object>();
        Make(*root, json);
        std::string unusable;
        // Only now does every object exist that a member may point at.
        for (const Part& part : parts_) {
            Fields fields(part.component->object(), part.members, &assets_);
            try {
                part.component->Describe(fields);
            } catch (const std::invalid_argument& error) {
                unusable = part.place + ": " + part.name + " cannot be used: " + error.what();
            }
            Report(part.members, part.name + ".", fields, part.place);
        }
        // Whoever wants the template ends here, and not the game where it uses what is missing.
        if (!unusable.empty()) throw std::invalid_argument(unusable);
        for (const auto& [object, sized] : objects_)
            if (!sized) TakePictureSize(*object);
        for (const Part& part : parts_) part.component->OnLoaded();
        return root;
    }

  private:
    struct Part {
        Component* component;
        std::string name, place;
        Json members;
    };

    void Make(Object& object, const Json& json) {
        bool active = true;
        const Json *parts = nullptr, *children = nullptr;
        Fields fields(object, json, &assets_);
        fields("name", object.name)("active", active)("touchable", object.touchable);
        fields("anchor", [&](const Json& value) {
            const Anchors anchors = ReadAnchors(value);
            object.SetAnchors(anchors.min, anchors.max);
        });
        fields("pivot", [&](const Json& value) { object.SetPivot(ReadVec2(value)); });
        fields("at", [&](const Json& value) { object.SetAnchoredPosition(ReadVec2(value)); });
        fields("size", [&](const Json& value) { object.SetSizeDelta(ReadVec2(value)); });
        fields("rotation", [&](const Json& value) { object.SetRotation(value.get<float>()); });
        fields("scale", [&](const Json& value) {
            object.SetScale(value.is_number() ? Vec2{value.get<float>(), value.get<float>()} : ReadVec2(value));
        });
        fields("alpha", [&](const Json& value) { object.SetAlpha(value.get<float>()); });
        fields("order", [&](const Json& value) { object.SetOrder(value.get<int>()); });
        fields("parts", [&](const Json& value) {
            if (!value.is_object()) throw std::invalid_argument("needs {\"Class\": {...}}");
            parts = &value;
        });
        fields("children", [&](const Json& value) {
            if (!value.is_array()) throw std::invalid_argument("needs a list of objects");
            children = &value;
        });
        fields("use", [&](const Json&) { ShowMissing(object, assets_); });  // reported already
        fields("with", [](const Json&) {});
        Report(json, "", fields);

        const bool stretched = object.anchorMin() != object.anchorMax();
        objects_.push_back({&object, stretched || json.contains("size")});
        if (parts)
            for (const auto& [name, members] : parts->items())
                if (name != linesKey && !members.is_null()) AddPart(object, name, members, *parts);
        if (children) {
            for (const Json& child : *children) {
                if (child.is_object())
                    Make(object.AddChild(""), child);
                else
                    Log::Error(PlaceOf(json, "children") + ": a child is an object: {...}");
            }
        }
        object.SetActive(active);
    }

    void AddPart(Object& object, const std::string& name, const Json& members, const Json& parts) {
        std::unique_ptr<Component> made = Components::Make(name);
        if (!made || !members.is_object()) {
            Log::Error(PlaceOf(parts, name) + ": " +
                       (made ? name + " needs its members: {...}" : "no component class \"" + name + "\""));
            ShowMissing(object, assets_);
            return;
        }
        Json clean = Json::object();
        for (const auto& [member, value] : members.items())
            clean[member] = member == linesKey ? value : WithoutLines(value);
        parts_.push_back({&object.Attach(std::move(made)), name, PlaceOf(parts, name), std::move(clean)});
    }

    // At the member's own place, or where the whole begins that lacks it.
    static void Report(const Json& json, const std::string& owner, const Fields& fields,
                       const std::string& begin = "") {
        for (const Fields::Problem& problem : fields.Problems()) {
            const std::string place = PlaceOf(json, problem.member);
            Log::Error((place.empty() ? begin : place) + ": " + owner + problem.member + ": " + problem.text);
        }
    }

    static void TakePictureSize(Object& object) {
        if (auto* image = object.Get<Image>(); image && image->sprite) image->SetNativeSize();
    }

    NamedAssets& assets_;
    std::vector<Part> parts_;
    std::vector<std::pair<Object*, bool>> objects_;  // with whether its size is given
};

}  // namespace

std::unique_ptr<Object> BuildTemplate(const Json& whole, NamedAssets& assets) {
    return TemplateBuilder(assets).Build(whole);
}

void ShowMissing(Object& object, NamedAssets& assets) {
    if (object.Get<Graphic>()) return;  // there is something to see already
    Image& image = object.Add<Image>();
    image.sprite = assets.MissingSprite();
    if (object.size().x <= 0 || object.size().y <= 0) image.SetNativeSize();
}

}  // namespace engine
