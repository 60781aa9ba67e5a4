#pragma once
#include <filesystem>
#include <map>
#include <set>
#include <string>

#include "engine/assets/TemplateText.h"
#include "engine/base/Json.h"
#include "engine/base/JsonMembers.h"
#include "tools/pack/Report.h"

namespace duskvale::pack {

// The tables as they are written, with the line of each part, so that whatever is wrong is reported where it stands.
// Other files of the content are named by their place beside the tables.
struct WrittenTables {
    const std::filesystem::path& content;
    Report& report;
    std::map<std::string, engine::Json> sources;
    std::map<std::string, std::set<std::string>> ids;

    std::filesystem::path File(const std::string& table) const;

    // Reports at the line where the member was written.
    void Error(const std::string& table, const engine::Json& object, const std::string& member,
               const std::string& what);

    // Whether the game can read it, and reads all of it. `json` is the source as the game will find it.
    template <class Record>
    void Check(const std::string& table, const engine::Json& source, const engine::Json& json) {
        try {
            const Record record = engine::FromJson<Record>(json);
            CheckColumns(table, source, engine::ToJson(record));
        } catch (const std::exception& error) {
            ErrorAt(table, source, error.what());
        }
    }

  private:
    // Reports what begins with the members on the way to the mistake, each before a ":".
    void ErrorAt(const std::string& table, const engine::Json& source, const std::string& what);
    void CheckColumns(const std::string& table, const engine::Json& source, const engine::Json& written);
    void CheckGives(const std::string& table, const engine::Json& reward);
};

engine::Json WithoutPlaces(const engine::Json& json);

template <class Visit>
void EachObject(const engine::Json& json, const Visit& visit) {
    if (json.is_object()) visit(json);
    if (!json.is_structured()) return;
    for (const auto& [name, member] : json.items()) {
        if (name != engine::linesKey) EachObject(member, visit);
    }
}

// An id as it is kept in `ids`.
std::string Key(const engine::Json& id);

// The member, or null.
const engine::Json& In(const engine::Json& object, const char* member);

// The member, or 0.
int NumberIn(const engine::Json& object, const char* member);

}  // namespace duskvale::pack
