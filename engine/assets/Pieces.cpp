#include <cctype>

#include "engine/assets/Template.h"
#include "engine/assets/TemplateText.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace engine {
namespace {

constexpr int maxDepth = 16;  // of pieces in pieces: more is a ring

const Json* Member(const Json& object, std::string_view name) {
    const auto found = object.find(name);
    return found == object.end() ? nullptr : &*found;
}

void Report(const Json& object, std::string_view member, const std::string& text) {
    Log::Error(PlaceOf(object, member) + ": " + text);
}

bool IsNameStart(char c) {
    return std::isalpha(static_cast<unsigned char>(c)) != 0;
}

// Puts parameters in place of "$name" and of "${name}" within a text.
void Fill(Json& value, const Json& parameters, Json& owner, std::string_view member) {
    if (value.is_object()) {
        for (auto& [name, each] : value.items())
            if (name != linesKey) Fill(each, parameters, value, name);
        return;
    }
    if (value.is_array()) {
        for (Json& each : value) Fill(each, parameters, owner, member);
        return;
    }
    if (!value.is_string()) return;
    std::string text = value.get<std::string>();
    const auto find = [&](const std::string& name) {
        const Json* found = Member(parameters, name);
        if (!found) Report(owner, member, "no parameter \"" + name + "\"");
        return found;
    };
    if (text.size() > 1 && text[0] == '$' && IsNameStart(text[1])) {
        const std::string name = text.substr(1);
        if (const Json* found = find(name)) {
            value = Json(*found);
            // Whoever gave a wrong value hears of it, not the piece.
            if (std::string place = PlaceOf(parameters, name); !place.empty() && owner.contains(linesKey))
                owner[linesKey][std::string(member)] = std::move(place);
        }
        return;
    }
    for (size_t at = text.find("${"); at != std::string::npos; at = text.find("${", at)) {
        const size_t end = text.find('}', at);
        if (end == std::string::npos) break;
        const Json* found = find(text.substr(at + 2, end - at - 2));
        const std::string filling = !found ? "" : found->is_string() ? found->get<std::string>() : found->dump();
        text.replace(at, end + 1 - at, filling);
        at += filling.size();
    }
    value = std::move(text);
}

// Objects are merged member by member, children with their namesakes; anything else is replaced.
void Merge(Json& base, const Json& over) {
    for (const auto& [name, value] : over.items()) {
        Json& mine = base[name];
        if (name == "children" && mine.is_array() && value.is_array()) {
            for (const Json& child : value) {
                Json* namesake = nullptr;
                if (const Json* called = child.is_object() ? Member(child, "name") : nullptr)
                    for (Json& each : mine)
                        if (const Json* own = each.is_object() ? Member(each, "name") : nullptr; own && *own == *called)
                            namesake = &each;
                if (namesake)
                    Merge(*namesake, child);
                else
                    mine.push_back(child);
            }
        } else if (mine.is_object() && value.is_object()) {
            Merge(mine, value);
        } else {
            mine = value;
        }
    }
}

class Joiner {
  public:
    explicit Joiner(const std::function<const Json*(std::string_view)>& find) : find_(find) {}
    bool complete = true;

    Json Join(const Json& source, const Json* arguments, int depth) {
        Json whole = source;
        Json parameters = Json::object();
        if (const Json* defaults = Member(source, "params"); defaults && defaults->is_object()) parameters = *defaults;
        whole.erase("params");
        if (arguments) {
            for (const auto& [name, value] : arguments->items()) {
                if (name == linesKey) continue;
                if (!parameters.contains(name)) Report(*arguments, name, "the piece has no parameter \"" + name + "\"");
                parameters[name] = value;
                parameters[linesKey][name] = PlaceOf(*arguments, name);
            }
        }
        Fill(whole, parameters, whole, "");
        PutIn(whole, depth);
        return whole;
    }

  private:
    // Replaces every "use" in an object and its children by what it names.
    void PutIn(Json& object, int depth) {
        if (!object.is_object()) return;
        if (const Json* use = Member(object, "use"); use && !use->is_null()) {
            const Json* piece = use->is_string() ? find_(use->get<std::string>()) : nullptr;
            if (!piece || depth == maxDepth) {
                Report(object, "use", piece ? "the pieces use each other" : "no template " + use->dump());
                complete = false;
                object["use"] = nullptr;  // stays, so that the gap will be seen
                return;
            }
            const Json* with = Member(object, "with");
            Json whole = Join(*piece, with && with->is_object() ? with : nullptr, depth + 1);
            object.erase("use");
            object.erase("with");
            Merge(whole, object);
            object = std::move(whole);
        }
        if (auto children = object.find("children"); children != object.end() && children->is_array())
            for (Json& child : *children) PutIn(child, depth);
    }

    const std::function<const Json*(std::string_view)>& find_;
};

}  // namespace

Json JoinPieces(const Json& source, const std::function<const Json*(std::string_view)>& find, bool& complete) {
    Joiner joiner(find);
    Json whole = joiner.Join(source, nullptr, 0);
    complete = joiner.complete;
    return whole;
}

}  // namespace engine
