#include "game/data/stores/SoulData.h"

#include "game/data/stores/UserMonsterData.h"

namespace duskvale {
namespace {
const ResetWithPlayer reset(SoulData::bossCount, SoulData::normalCount);
}

void SoulData::Update(OrderedMap<int, std::vector<RewardItemVo>> production) {
    SoulData& store = Loaded();
    store.data = std::move(production);
    bossCount = UserMonsterData::BossCount;
    normalCount = UserMonsterData::NormalCount;
    store.Changed<SoulProductionChanged>(store.version);
}

void SoulData::Members(engine::JsonMembers& json) {
    json("data", data);
}

}  // namespace duskvale
