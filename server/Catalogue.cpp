#include "server/Catalogue.h"

#include "game/framework/base/Tools.h"
#include "game/framework/text/Des.h"

namespace duskvale::server {
namespace {

const engine::Json nothing;

}  // namespace

int IntOf(const engine::Json& object, const char* member, int otherwise) {
    const engine::Json& value = MemberOf(object, member);
    return value.is_number_integer() ? value.get<int>() : otherwise;
}

const engine::Json& MemberOf(const engine::Json& value, const char* member) {
    if (!value.is_object()) return nothing;
    const auto found = value.find(member);
    return found == value.end() ? nothing : *found;
}

const engine::Json& At(const engine::Json& list, int index) {
    if (!list.is_array() || index < 0 || index >= static_cast<int>(list.size())) return nothing;
    return list[static_cast<std::size_t>(index)];
}

Catalogue::Catalogue(engine::Json givenTables, engine::Json givenRules)
    : tables(std::move(givenTables)), rules(std::move(givenRules)), tablesVersion(Des::Md5(tables.dump())) {
    for (const auto& [name, rows] : tables.items()) {
        if (!rows.is_array()) continue;
        const char* key = name == "chapterCfg" ? "chapterId" : name == "mallLv" ? "lv" : "id";
        for (const engine::Json& row : rows) {
            const engine::Json& id = MemberOf(row, key);
            if (id.is_number_integer()) index[name][id.get<int>()] = &row;
        }
    }
}

std::string Catalogue::Bundle(int matchPort) const {
    constexpr int matches = 1;
    engine::Json sent = tables;
    sent["host"] = {{{"ip", "127.0.0.1"}, {"port", matchPort}, {"serverType", matches}}};
    return Tools::EncodeStringData(sent, true);
}

const engine::Json& Catalogue::Row(const std::string& table, int id) const {
    const auto rows = index.find(table);
    if (rows == index.end()) return nothing;
    const auto row = rows->second.find(id);
    return row == rows->second.end() ? nothing : *row->second;
}

const engine::Json& Catalogue::Node(int chapter, int node) const {
    return At(MemberOf(Row("chapterCfg", chapter), "nodes"), node - 1);
}

const engine::Json& Catalogue::Cost(const std::string& table, int id, int step) const {
    return At(MemberOf(MemberOf(tables, table.c_str()), std::to_string(id).c_str()), step);
}

int Catalogue::GoodsId(GoodsType type, int subType) const {
    const auto goods = tables.find("goods");
    if (goods == tables.end()) return 0;
    for (const engine::Json& row : *goods) {
        if (IntOf(row, "goodsType") == static_cast<int>(type) && IntOf(row, "subType") == subType)
            return IntOf(row, "id");
    }
    return 0;
}

}  // namespace duskvale::server
