#pragma once
#include <vector>

#include "engine/base/JsonMembers.h"

namespace duskvale {

// A whole block of player data, with its new version.
template <class T>
struct VersionData {
    T data{};
    int version = 0;

    void Members(engine::JsonMembers& json) {
        json("data", data);
        json("version", version);
    }
};

// The changes of a block: the new or changed items, and the ids of removed ones (runes alone).
template <class T>
struct ChangeDataVo {
    std::vector<int> remove;
    std::vector<T> data;
    int version = 0;

    void Members(engine::JsonMembers& json) {
        json("remove", remove);
        json("data", data);
        json("version", version);
    }
};

}  // namespace duskvale
