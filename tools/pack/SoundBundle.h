#pragma once
#include <filesystem>
#include <vector>

#include "engine/base/JsonFwd.h"

namespace duskvale::pack {

class Report;
class Store;

// Makes the sounds of some tables, writes them into `folder` and returns their part of the bundle's index.
// A table has sounds by name, each a recipe or the name of another sound:
//   {"effect_coin1": {"layers": [...], "score": {...}, "room": 0.2, "loudness": 0.1, "loop": false},
//    "effect_coin2": {"like": "effect_coin1", "pitch": 1.2, "speed": 1.1}, "effect_coin3": "effect_coin1"}
// Names with a "~" before them are only there to be liked.
engine::Json WriteSounds(const std::vector<std::filesystem::path>& tables, const std::filesystem::path& folder,
                         Store& store, Report& report);

}  // namespace duskvale::pack
