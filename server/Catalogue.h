#pragma once
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "game/data/ServerRules.h"
#include "game/framework/base/OrderedMap.h"
#include "game/protocol/Kinds.h"

namespace duskvale {
struct ChapterNodeVo;
}

namespace duskvale::server {

// An entry of a list; null where there is none.
template <class Item>
const Item* At(const std::vector<Item>& list, int index) {
    return index >= 0 && index < static_cast<int>(list.size()) ? &list[static_cast<std::size_t>(index)] : nullptr;
}

// What is found, or a blank one.
template <class Item>
const Item& OrBlank(const Item* found) {
    static const Item blank{};
    return found ? *found : blank;
}

// What can be raised step by step.
enum class Upgrade { Role, Card, Rune };

// The game's configuration tables and the server's own rules. Each table is read when it is first asked for; requests
// and matches may do so at the same time.
class Catalogue {
  public:
    // Throws when a rule makes no sense, and says which.
    Catalogue(engine::Json tables, const engine::Json& rules);

    const ServerRules& Rules() const { return rules; }
    // The bundle as the game downloads it. Live matches are at that port of this machine.
    std::string Bundle(int matchPort) const;
    // Changes with every change of the tables.
    const std::string& TablesVersion() const { return tablesVersion; }

    // A table by the record of its rows, in its own order. Catalogue.cpp lists those that there are.
    template <class Record>
    const OrderedMap<int, Record>& Table() const;
    template <class Record>
    bool Has(int id) const {
        return Table<Record>().contains(id);
    }
    // A blank one where the table has none.
    template <class Record>
    const Record& Row(int id) const {
        return OrBlank(Table<Record>().Get(id));
    }

    // A boss node; nodes count from 1. Null when there is none.
    const ChapterNodeVo* Node(int chapter, int node) const;
    // What a step of a role, a card or a rune's quality costs, goods id to count. Steps count from 0; null past the
    // end.
    const OrderedMap<int, int>* PriceOf(Upgrade kind, int id, int step) const;
    // Those of one list, such as "dayTask".
    const std::vector<TaskItemVo>& Tasks(const std::string& list) const;
    // The shops' offers as the game gets them.
    const engine::Json& SentOffers() const;
    // The id of the first goods of that kind, 0 when there is none.
    int GoodsId(GoodsType type, int subType) const;

  private:
    // What `make` has made of the table.
    template <class Made>
    const Made& Read(const char* table, Made (*make)(const engine::Json& table) = engine::FromJson<Made>) const;

    engine::Json tables;
    ServerRules rules;
    std::string tablesVersion;
    mutable std::mutex mutex;
    mutable std::map<std::string, std::shared_ptr<const void>> made;
};

}  // namespace duskvale::server
