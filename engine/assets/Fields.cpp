#include "engine/assets/Fields.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "engine/assets/NamedAssets.h"
#include "engine/assets/TemplateText.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/TypeName.h"
#include "engine/scene/Component.h"
#include "engine/scene/Object.h"

namespace engine {
namespace {

[[noreturn]] void Needs(const char* what, const Json& json) {
    throw std::invalid_argument(std::string("needs ") + what + ", not " + json.dump().substr(0, 60));
}

float Number(const Json& json) {
    if (!json.is_number()) Needs("a number", json);
    return json.get<float>();
}

const Json noMembers = Json::object();

}  // namespace

Fields::Fields(Object& object) : Fields(object, noMembers, nullptr) {
    onlyNames_ = true;
}

Vec2 ReadVec2(const Json& json) {
    if (!json.is_array() || json.size() != 2) Needs("[x, y]", json);
    return {Number(json[0]), Number(json[1])};
}

Color ReadColor(const Json& json) {
    if (json.is_array() && (json.size() == 3 || json.size() == 4))
        return {Number(json[0]), Number(json[1]), Number(json[2]), json.size() == 4 ? Number(json[3]) : 1};
    const std::string text = json.is_string() ? json.get<std::string>() : "";
    const char* end = text.data() + text.size();
    uint32_t value = 0;
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#' ||
        std::from_chars(text.data() + 1, end, value, 16).ptr != end)
        Needs("a colour like \"#RRGGBB\"", json);
    if (text.size() == 7) value = value << 8 | 0xff;
    const auto channel = [&](int shift) { return static_cast<float>(value >> shift & 0xff) / 255; };
    return {channel(24), channel(16), channel(8), channel(0)};
}

Fields& Fields::Take(std::string_view name, const std::function<void(const Json&)>& read) {
    taken_.push_back(name);
    const auto found = json_.find(name);
    if (found == json_.end()) return *this;
    try {
        read(*found);
    } catch (const std::exception& e) {
        problems_.push_back({std::string(name), e.what()});
    }
    return *this;
}

std::vector<Fields::Problem> Fields::Problems() const {
    std::vector<Problem> all = problems_;
    if (!isWhole_) return all;  // nobody has asked for the members after the part that is missing
    for (const auto& [name, value] : json_.items())
        if (name != linesKey && std::find(taken_.begin(), taken_.end(), name) == taken_.end())
            all.push_back({name, "no such member"});
    return all;
}

int Fields::Choice(const Json& json, std::initializer_list<std::string_view> names) {
    if (json.is_string()) {
        const auto found = std::find(names.begin(), names.end(), json.get_ref<const std::string&>());
        if (found != names.end()) return static_cast<int>(found - names.begin());
    }
    std::string all;
    for (std::string_view name : names) all += (all.empty() ? "one of " : ", ") + std::string(name);
    Needs(all.c_str(), json);
}

Object& Fields::Find(const Json& path) const {
    if (!path.is_string()) Needs("the path of an object", path);
    const std::string& text = path.get_ref<const std::string&>();
    if (text == ".") return object_;
    for (Object* from = &object_; from; from = from->parent())
        if (Object* found = from->FindPath(text)) return *found;
    throw std::invalid_argument("no object \"" + text + "\"");
}

bool Fields::IsNamed(std::string_view member) const {
    return json_.contains(member);
}

Object* Fields::FindByName(std::string_view name, bool (*hasPart)(Object&)) const {
    // A near one first, so that pieces may have parts of the same names.
    Object* found = object_.FindPath(name);
    if (found && hasPart(*found)) return found;
    found = nullptr;
    object_.Walk([&](Object& each) {
        if (!found && &each != &object_ && each.name == name && hasPart(each)) found = &each;
    });
    return found;
}

void Fields::Lack(std::string_view part, const std::type_info& type) {
    const std::string problem = TypeName(type) + " 没找到属性";
    isWhole_ = false;
    if (onlyNames_)
        Log::Error(object_.name + " " + std::string(part) + " " + problem);
    else if (!IsNamed(part))  // else it is known what is wrong with the path
        problems_.push_back({std::string(part), problem});
    throw std::invalid_argument("\"" + object_.name + "\" lacks the part \"" + std::string(part) + "\"");
}

void Fields::NoSuchPart(const Json& path) {
    throw std::invalid_argument("the object " + path.dump() + " lacks the part that is needed here");
}

void Fields::Read(const Json& json, bool& value) {
    if (!json.is_boolean()) Needs("true or false", json);
    value = json.get<bool>();
}

void Fields::Read(const Json& json, int& value) {
    if (!json.is_number_integer()) Needs("a whole number", json);
    value = json.get<int>();
}

void Fields::Read(const Json& json, float& value) {
    value = Number(json);
}

void Fields::Read(const Json& json, std::string& value) {
    if (!json.is_string()) Needs("a text", json);
    value = json.get<std::string>();
}

void Fields::Read(const Json& json, Vec2& value) {
    value = ReadVec2(json);
}

void Fields::Read(const Json& json, Color& value) {
    value = ReadColor(json);
}

void Fields::Read(const Json& json, SpritePtr& value) {
    std::string name;
    Read(json, name);
    value = FindSprite(name);
}

SpritePtr Fields::FindSprite(const std::string& name) {
    if (name.empty()) return nullptr;
    if (!assets_) throw std::invalid_argument("no sprites are loaded here");
    if (SpritePtr found = assets_->FindSprite(name)) return found;
    problems_.push_back({std::string(taken_.back()), "no sprite \"" + name + "\""});
    return assets_->MissingSprite();
}

void Fields::Read(const Json& json, MaterialPtr& value) const {
    std::string path;
    Read(json, path);
    if (!assets_) throw std::invalid_argument("no materials are loaded here");
    value = path.empty() ? nullptr : assets_->FindMaterial(path);
    if (!value && !path.empty()) throw std::invalid_argument("no material \"" + path + "\"");
}

void Fields::EachOf(const Json& list, const std::function<void(const Json&)>& visit) {
    if (!list.is_array()) Needs("a list", list);
    for (const Json& item : list) visit(item);
}

}  // namespace engine
