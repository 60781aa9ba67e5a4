#pragma once
#include <functional>

#include "game/data/config/GameConfig.h"
#include "game/framework/base/Session.h"

namespace duskvale {

// Something that is made from the configuration bundle on its first use and then kept: a table or an index over one.
// Asked for before the bundle is there it is empty, and is made anew next time.
template <class T>
class FromBundle {
  public:
    // A plain table; of records with an Id the table is a map by it.
    explicit FromBundle(const char* key) : make([key](T& empty) { Load(key, empty); }) {
        GameConfig::Tables().push_back(key);
    }
    // Anything else that `make` puts together, from the table of that key if one is given.
    explicit FromBundle(void (*make)(T& empty), const char* key = nullptr) : make(make) {
        if (key) GameConfig::Tables().push_back(key);
    }

    T& Get() {
        Held& now = *held;
        if (!now.isWhole) {
            now.value = T{};
            make(now.value);
            now.isWhole = GameConfig::IsReady();
        }
        return now.value;
    }

  private:
    template <class Key, class Record>
    requires requires(const Record& record) { record.Id(); }
    static void Load(const char* key, OrderedMap<Key, Record>& table) {
        table = GameConfig::LoadKeyed<Key, Record>(key);
    }
    template <class Table>
    static void Load(const char* key, Table& table) {
        GameConfig::LoadCfg(key, table);
    }

    std::function<void(T&)> make;
    struct Held {
        T value{};
        bool isWhole = false;
    };
    PerGame<Held> held;
};

}  // namespace duskvale
