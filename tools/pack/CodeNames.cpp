#include "tools/pack/CodeNames.h"

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <set>
#include <string>

#include "tools/pack/Store.h"
#include "tools/pack/WrittenTables.h"

namespace duskvale::pack {
namespace {

namespace fs = std::filesystem;
using engine::Json;

bool IsPartOfName(unsigned char letter) {
    return std::isalnum(letter) != 0 || letter == '_' || letter == '.';
}

// The single words that the code below the folder has in quotes.
std::set<std::string> QuotedNames(const fs::path& folder) {
    std::set<std::string> names;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        const std::string code = ReadFile(entry.path()).value_or("");
        for (auto quote = std::find(code.begin(), code.end(), '"'); quote != code.end();) {
            const auto end = std::find_if_not(quote + 1, code.end(), IsPartOfName);
            if (end != code.end() && *end == '"') names.emplace(quote + 1, end);
            quote = std::find(end, code.end(), '"');
        }
    }
    return names;
}

}  // namespace

void CheckCodeNames(WrittenTables& tables) {
    const fs::path game = tables.content / "../game";
    if (!fs::exists(game)) return;
    const auto need = [&](const std::set<std::string>& known, const std::string& table, const Json& object,
                          const std::string& member, const std::string& name) {
        if (!name.empty() && !known.contains(name))
            tables.Error(table, object, member, "no code knows \"" + name + "\"");
    };

    const std::set<std::string> rules = QuotedNames(game / "rules");
    struct Kind {
        const char *table, *className, *attributes;
    };
    for (const Kind& kind : {Kind{"card", "className", "lvConfig"},
                             {"monster", "className", "attrConfig"},
                             {"role", "className", "attrJson"},
                             {"tag", "tagClass", ""}}) {
        for (const Json& row : tables.sources[kind.table]) {
            if (row.contains(kind.className)) need(rules, kind.table, row, kind.className, Key(row[kind.className]));
            const Json& attributes = In(row, kind.attributes);
            for (const auto& [name, values] : attributes.items())
                if (name != engine::linesKey) need(rules, kind.table, attributes, name, name);
        }
    }

    const std::set<std::string> events = QuotedNames(game);
    for (const auto& [table, source] : tables.sources) {
        if (table != "guide" && !table.starts_with("../texts/")) continue;
        EachObject(source, [&, &table = table](const Json& step) {
            for (const char* member : {"evt", "startEvent", "callFunName"})
                if (step.contains(member)) need(events, table, step, member, Key(step[member]));
        });
    }
}

}  // namespace duskvale::pack
