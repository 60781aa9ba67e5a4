#pragma once
#include <vector>

#include "game/data/config/GameConfig.h"

namespace duskvale {

// Something that is made from the configuration bundle on its first use and then kept: a table or an index over one.
// Asked for before the bundle is there it is empty, and is made anew next time.
class FromBundleBase {
  public:
    FromBundleBase() { All().push_back(this); }
    FromBundleBase(const FromBundleBase&) = delete;
    virtual void Forget() = 0;
    static std::vector<FromBundleBase*>& All() {
        static std::vector<FromBundleBase*> all;
        return all;
    }

  protected:
    ~FromBundleBase() = default;
};

template <class T>
class FromBundle final : public FromBundleBase {
  public:
    // A plain table; of records with an Id the table is a map by it.
    explicit FromBundle(const char* key) : make([key](T& empty) { Load(key, empty); }) {}
    // Anything else that `make` puts together.
    explicit FromBundle(void (*make)(T& empty)) : make(make) {}

    T& Get() {
        if (!made) {
            value = T{};
            make(value);
            made = GameConfig::IsReady();
        }
        return value;
    }
    void Forget() override {
        value = T{};
        made = false;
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
    T value{};
    bool made = false;
};

}  // namespace duskvale
