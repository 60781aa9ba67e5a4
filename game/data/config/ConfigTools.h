#pragma once
#include <cstddef>
#include <string>
#include <vector>

#include "engine/base/JsonFwd.h"

namespace duskvale {

// Parses attribute texts for LevelAttributes. A card reads most of its attributes together when it is created, so a
// parsed text stays for 60 frames after its last use. Nothing runs between such bursts.
class ConfigTools {
  public:
    // The parsed text of a record; throws when it is no JSON object.
    static const engine::Json& GetParsed(const std::string& owner, const std::string& text);

    // The element of a level: `index` is clamped to the array. Null when the array is empty.
    template <class T>
    static const T* GetAttrByIndex(const std::vector<T>& values, int index) {
        if (values.empty()) return nullptr;
        if (index < 0) return &values.front();
        const auto at = static_cast<std::size_t>(index);
        return at < values.size() ? &values[at] : &values.back();
    }

    // Ages the parsed texts by one frame.
    static void Task();
};

}  // namespace duskvale
