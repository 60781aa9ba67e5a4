#include "tools/pack/WrittenTables.h"

namespace duskvale::pack {

using engine::Json;

namespace {

std::string FirstPlace(const Json& json) {
    if (!json.is_structured()) return "";
    if (const auto lines = json.find(engine::linesKey); json.is_object() && lines != json.end()) return lines->front();
    for (const Json& member : json)
        if (std::string place = FirstPlace(member); !place.empty()) return place;
    return "";
}

}  // namespace

std::filesystem::path WrittenTables::File(const std::string& table) const {
    return (content / "tables" / (table + ".json")).lexically_normal();
}

void WrittenTables::Error(const std::string& table, const Json& object, const std::string& member,
                          const std::string& what) {
    std::string place = engine::PlaceOf(object, member);
    if (place.empty()) place = FirstPlace(object);
    const auto colon = place.rfind(':');
    report.Error(File(table), colon == std::string::npos ? 1 : std::stoi(place.substr(colon + 1)), what);
}

void WrittenTables::ErrorAt(const std::string& table, const Json& source, const std::string& what) {
    const Json* object = &source;
    std::string member = what.substr(0, what.find_first_of(":. "));
    for (std::size_t at = member.size() + 2; at < what.size();) {
        const std::string inner = what.substr(at, what.find(':', at) - at);
        const Json& next = In(*object, member.c_str());
        if (In(next, inner.c_str()).is_null()) break;
        object = &next;
        member = inner;
        at += inner.size() + 2;
    }
    Error(table, *object, member, what);
}

// The written record has every column there is, so that whatever else the source holds is a slip of the pen.
void WrittenTables::CheckColumns(const std::string& table, const Json& source, const Json& written) {
    if (source.is_array() && written.is_array()) {
        for (std::size_t i = 0; i < source.size() && i < written.size(); ++i) {
            CheckColumns(table, source[i], written[i]);
        }
    }
    if (!source.is_object() || !written.is_object()) return;
    const bool isReward = written.contains("isPre");  // nothing else has this column
    if (isReward) CheckGives(table, source);
    for (const auto& [name, member] : source.items()) {
        if (name == engine::linesKey || member.is_null()) continue;
        const auto found = written.find(name);
        if (found == written.end()) {
            Error(table, source, name, "there is no column \"" + name + "\"");
        } else {
            CheckColumns(table, member, *found);
        }
    }
}

// The record has a usual value for whatever is left out, with which it would give nothing.
void WrittenTables::CheckGives(const std::string& table, const Json& reward) {
    if (NumberIn(reward, "type") <= 0) Error(table, reward, "type", "a reward needs a \"type\"");
    if (NumberIn(reward, "id") <= 0 && In(reward, "ids").empty())
        Error(table, reward, "id", "a reward needs an \"id\"");
    if (NumberIn(reward, "num") <= 0) Error(table, reward, "num", "a reward needs a \"num\" above 0");
}

Json WithoutPlaces(const Json& json) {
    if (json.is_array()) {
        Json list = Json::array();
        for (const Json& item : json) list.push_back(WithoutPlaces(item));
        return list;
    }
    if (!json.is_object()) return json;
    Json object = Json::object();
    for (const auto& [name, member] : json.items()) {
        if (name != engine::linesKey) object[name] = WithoutPlaces(member);
    }
    return object;
}

std::string Key(const Json& id) {
    return id.is_string() ? id.get<std::string>() : id.dump();
}

const Json& In(const Json& object, const char* member) {
    static const Json none;
    if (!object.is_object()) return none;
    const auto found = object.find(member);
    return found == object.end() ? none : *found;
}

int NumberIn(const Json& object, const char* member) {
    const Json& value = In(object, member);
    return value.is_number_integer() ? value.get<int>() : 0;
}

}  // namespace duskvale::pack
