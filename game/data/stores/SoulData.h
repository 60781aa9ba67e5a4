#pragma once
#include <vector>

#include "game/data/stores/PlayerStore.h"
#include "game/framework/base/OrderedMap.h"
#include "game/protocol/records/RewardItemVo.h"

namespace duskvale {

struct SoulProductionChanged {
    static constexpr const char* Name = "soulProductionChange";
};

// What the collected monster souls bring in an hour.
class SoulData : public PlayerStore<SoulData> {
  public:
    static constexpr std::shared_ptr<SoulData>& ins = Instance;
    enum Kind { Boss = 1, Normal = 2 };

    OrderedMap<int, std::vector<RewardItemVo>> data;
    // The souls that this was worked out for.
    static inline int bossCount = 0;
    static inline int normalCount = 0;

    static void Update(OrderedMap<int, std::vector<RewardItemVo>> production);

    void Members(engine::JsonMembers& json) override;
};

}  // namespace duskvale
