#pragma once
#include <algorithm>
#include <utility>
#include <vector>

namespace duskvale {

// A map for a handful of entries, in the order in which their keys were added. Cards keep several and are copied
// with every step of a run, so an empty one must cost nothing.
template <class Key, class Value>
class FlatMap {
  public:
    using key_type = Key;
    using mapped_type = Value;

    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }
    std::size_t size() const { return items.size(); }
    bool empty() const { return items.empty(); }
    void clear() { items.clear(); }

    const Value* Get(const Key& key) const {
        for (const auto& [held, value] : items) {
            if (held == key) return &value;
        }
        return nullptr;
    }
    bool contains(const Key& key) const { return Get(key) != nullptr; }

    Value& operator[](const Key& key) {
        if (const Value* held = Get(key)) return const_cast<Value&>(*held);
        return items.emplace_back(key, Value{}).second;
    }
    void insert_or_assign(const Key& key, Value value) { (*this)[key] = std::move(value); }
    void erase(const Key& key) {
        std::erase_if(items, [&key](const auto& item) { return item.first == key; });
    }

  private:
    std::vector<std::pair<Key, Value>> items;
};

}  // namespace duskvale
