#pragma once
#include <string>
#include <string_view>

#include "engine/base/JsonFwd.h"

namespace duskvale {

// The one way in which objects become text for files and peers.
class SerializeUtils {
  public:
    // Compact JSON. Malformed UTF-8 inside a text is replaced, so that one bad name never costs a whole save.
    static std::string JsonSerialize(const engine::Json& object);
    // Throws when the text is no JSON.
    static engine::Json JsonDeserialize(std::string_view text);
};

}  // namespace duskvale
