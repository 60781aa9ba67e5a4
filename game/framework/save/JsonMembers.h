#pragma once
#include "engine/base/JsonMembers.h"

// Almost every class of the game lists its JSON members, so they go by their short names here.
namespace duskvale {
using engine::FromJson;
using engine::Json;
using engine::JsonMembers;
using engine::ToJson;
}  // namespace duskvale
