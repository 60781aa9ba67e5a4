#pragma once
#include <nlohmann/json.hpp>

namespace engine {

// JSON whose objects keep the order of their members: tables, saves and peers can see that order.
// Headers that only name the type include engine/base/JsonFwd.h.
using Json = nlohmann::ordered_json;

}  // namespace engine
