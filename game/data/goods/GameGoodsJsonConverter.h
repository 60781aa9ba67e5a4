#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/JsonFwd.h"
#include "game/data/goods/GameGoods.h"

namespace duskvale {

// Goods within saved data: {"t": their kind, "st": the kind within it, "id": ..., "q": how many}.
class GameGoodsJsonConverter {
  public:
    static engine::Json WriteJson(const GameGoods& goods);
    // None for what is no goods; the log then tells why, and from which place within the data.
    static std::optional<GameGoods> ReadJson(const engine::Json& in, const std::string& path);
};

// Wraps rewards that are saved as goods. What cannot be read is left out.
struct SavedAsGoods {
    std::vector<RewardItemVo>& rewards;
};
void to_json(engine::Json& out, const SavedAsGoods& goods);
void from_json(const engine::Json& in, const SavedAsGoods& goods);

}  // namespace duskvale
