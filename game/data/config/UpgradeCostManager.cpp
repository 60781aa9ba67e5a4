#include "game/data/config/UpgradeCostManager.h"

#include <vector>

#include "game/data/config/FromBundle.h"

namespace duskvale {
namespace {

using Cost = UpgradeCostManager::Cost;
using CostTable = OrderedMap<int, std::vector<Cost>>;

FromBundle<CostTable> roleCost("roleUpgrade");
FromBundle<CostTable> cardCost("cardUpgrade");
FromBundle<CostTable> fuWenCost("fuWenUpgrade");

const Cost* GetCost(const CostTable& table, int key, int index) {
    static const Cost free;
    const std::vector<Cost>* steps = table.Get(key);
    if (!steps) return nullptr;
    if (index < 0) return &free;
    const auto at = static_cast<std::size_t>(index);
    return at < steps->size() ? &(*steps)[at] : nullptr;
}

}  // namespace

const Cost* UpgradeCostManager::GetRoleUpgradeCost(int roleId, int level) {
    return GetCost(roleCost.Get(), roleId, level - 1);
}

const Cost* UpgradeCostManager::GetCardUpgradeCost(int cardId, int level) {
    return GetCost(cardCost.Get(), cardId, level);
}

const Cost* UpgradeCostManager::GetFuWenUpgradeCost(int quality, int star) {
    return GetCost(fuWenCost.Get(), quality, star);
}

}  // namespace duskvale
