#pragma once
#include <map>
#include <string>

#include "engine/base/Json.h"
#include "game/protocol/Kinds.h"

namespace duskvale::server {

// A member of an object, or a default when it is absent or null.
int IntOf(const engine::Json& object, const char* member, int otherwise = 0);
const engine::Json& MemberOf(const engine::Json& value, const char* member);
// An entry of a list, or null.
const engine::Json& At(const engine::Json& list, int index);

// The game's configuration tables and the server's own rules, read once at the start. What is unknown reads as null.
class Catalogue {
  public:
    Catalogue(engine::Json tables, engine::Json rules);

    const engine::Json& Rules() const { return rules; }
    // The bundle as the game downloads it. Live matches are at that port of this machine.
    std::string Bundle(int matchPort) const;

    // Changes with every change of the tables.
    const std::string& TablesVersion() const { return tablesVersion; }

    const engine::Json& Table(const char* name) const { return MemberOf(tables, name); }
    // A row of a table, by the number that identifies its rows: mostly "id".
    const engine::Json& Row(const std::string& table, int id) const;
    // A boss node; nodes count from 1.
    const engine::Json& Node(int chapter, int node) const;
    // What a step of an upgrade costs, goods id to count; steps count from 0. Null past the last.
    const engine::Json& Cost(const std::string& table, int id, int step) const;
    // The id of the first goods of that kind, 0 when there is none.
    int GoodsId(GoodsType type, int subType) const;

  private:
    engine::Json tables;
    engine::Json rules;
    std::string tablesVersion;
    std::map<std::string, std::map<int, const engine::Json*>> index;
};

}  // namespace duskvale::server
