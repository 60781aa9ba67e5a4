#pragma once
#include <memory>

#include "engine/base/JsonFwd.h"

namespace duskvale {

class BaseMapData;

// A snapshot of a run: {"d": the run model, where numbers stand for cards, "c": {number: card}}.
class MapDataJsonConverter {
  public:
    static engine::Json WriteJson(const BaseMapData& map);
    // Fills the model with what the snapshot holds. Its cards take up their duties with LoadSuc.
    static void ReadJson(const engine::Json& snapshot, BaseMapData& map);
    template <class Map>
    static std::shared_ptr<Map> ReadJson(const engine::Json& snapshot) {
        auto map = std::make_shared<Map>();
        ReadJson(snapshot, *map);
        return map;
    }
};

}  // namespace duskvale
