#pragma once
#include <algorithm>
#include <cstddef>
#include <initializer_list>
#include <list>
#include <unordered_map>
#include <utility>

namespace duskvale {

// A map that is walked in the order in which its keys were first added, as tables, stores and seeded draws need.
// References to its values stay valid until that value is erased.
template <class Key, class Value>
class OrderedMap {
  public:
    using key_type = Key;
    using mapped_type = Value;
    using value_type = std::pair<const Key, Value>;
    using iterator = typename std::list<value_type>::iterator;
    using const_iterator = typename std::list<value_type>::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> items) {
        for (const value_type& item : items) insert_or_assign(item.first, item.second);
    }
    OrderedMap(const OrderedMap& other) : items(other.items) { BuildIndex(); }
    OrderedMap(OrderedMap&& other) noexcept { swap(other); }
    OrderedMap& operator=(OrderedMap other) noexcept {
        swap(other);
        return *this;
    }

    iterator begin() { return items.begin(); }
    iterator end() { return items.end(); }
    const_iterator begin() const { return items.begin(); }
    const_iterator end() const { return items.end(); }
    std::size_t size() const { return items.size(); }
    bool empty() const { return items.empty(); }
    bool contains(const Key& key) const { return index.contains(key); }

    iterator find(const Key& key) {
        const auto found = index.find(key);
        return found == index.end() ? items.end() : found->second;
    }
    const_iterator find(const Key& key) const {
        const auto found = index.find(key);
        return found == index.end() ? items.end() : const_iterator(found->second);
    }

    // The value under the key, or nothing.
    Value* Get(const Key& key) {
        const auto found = index.find(key);
        return found == index.end() ? nullptr : &found->second->second;
    }
    const Value* Get(const Key& key) const { return const_cast<OrderedMap*>(this)->Get(key); }

    Value& operator[](const Key& key) {
        if (Value* held = Get(key)) return *held;
        return Add(key, Value{});
    }

    Value& insert_or_assign(const Key& key, Value value) {
        if (Value* held = Get(key)) return *held = std::move(value);
        return Add(key, std::move(value));
    }

    bool erase(const Key& key) {
        const auto found = index.find(key);
        if (found == index.end()) return false;
        items.erase(found->second);
        index.erase(found);
        return true;
    }

    void clear() {
        index.clear();
        items.clear();
    }

    void swap(OrderedMap& other) noexcept {
        items.swap(other.items);
        index.swap(other.index);
    }

    bool operator==(const OrderedMap& other) const { return std::equal(begin(), end(), other.begin(), other.end()); }

  private:
    Value& Add(const Key& key, Value value) {
        items.emplace_back(key, std::move(value));
        index.emplace(key, std::prev(items.end()));
        return items.back().second;
    }

    void BuildIndex() {
        for (iterator item = items.begin(); item != items.end(); ++item) index.emplace(item->first, item);
    }

    std::list<value_type> items;
    std::unordered_map<Key, iterator> index;
};

}  // namespace duskvale
