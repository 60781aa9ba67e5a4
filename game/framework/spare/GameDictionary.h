#pragma once
#include <utility>

#include "game/framework/base/OrderedMap.h"

namespace duskvale {

// A map where a missing key is normal: reading one gives the value type's default and adds nothing. Set writes.
// Walked in the order in which the keys were added.
template <class Key, class Value>
class GameDictionary : public OrderedMap<Key, Value> {
  public:
    using OrderedMap<Key, Value>::OrderedMap;

    // Constant, so that an attempt to write through it does not compile.
    const Value operator[](const Key& key) const { return GetOrDefault(key, Value{}); }
    Value& Set(const Key& key, Value value) { return this->insert_or_assign(key, std::move(value)); }

    // The stored value, even an empty one, or else `absent`.
    Value GetOrDefault(const Key& key, Value absent) const {
        const Value* held = this->Get(key);
        return held ? *held : std::move(absent);
    }

    // For values that can be empty: the stored one, or else what `make(key)` gives, which is kept with `add`.
    template <class Factory>
    requires requires(Factory& make, const Key& key, Value value) {
        Value(make(key));
        value == nullptr;
    }
    Value GetOrDefault(const Key& key, Factory make, bool add) {
        if (const Value* held = this->Get(key); held && *held != nullptr) return *held;
        Value made = make(key);
        if (add && made != nullptr) Set(key, made);
        return made;
    }

    // The value itself, to be changed in place; a default one is added under a new key.
    Value& GetOrAdd(const Key& key) { return OrderedMap<Key, Value>::operator[](key); }
};

}  // namespace duskvale
