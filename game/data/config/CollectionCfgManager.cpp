#include "game/data/config/CollectionCfgManager.h"

#include <algorithm>

#include "game/data/config/FromBundle.h"

namespace duskvale {
namespace {

FromBundle<OrderedMap<int, CollectionCfg>> _allCfg("shouji");

}  // namespace

const OrderedMap<int, CollectionCfg>& CollectionCfgManager::Init() {
    return _allCfg.Get();
}

int CollectionCfgManager::GetCount() {
    return static_cast<int>(Init().size());
}

const CollectionCfg* CollectionCfgManager::GetCfg(int id) {
    return Init().Get(id);
}

std::vector<const CollectionCfg*> CollectionCfgManager::GetAllByType(int type) {
    std::vector<const CollectionCfg*> found;
    for (const auto& [id, cfg] : Init()) {
        if (cfg.type == type) found.push_back(&cfg);
    }
    return found;
}

bool CollectionCfgManager::HasNewReward(int type, int count, const std::function<bool(int)>& isClaimed) {
    const auto all = GetAllByType(type);
    return std::any_of(all.begin(), all.end(),
                       [&](const CollectionCfg* cfg) { return cfg->num <= count && !isClaimed(cfg->id); });
}

}  // namespace duskvale
