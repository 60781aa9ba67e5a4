#pragma once
#include <string>

#include "game/data/config/UpgradeCostManager.h"

namespace duskvale {

// What the player lacks for a price, and where it comes from: "食物粉尘还差21，来源：怪物之魂、商城". Empty when he can
// pay.
std::string Shortage(int goodsId, int owned, int need);
// Of several goods the first that he lacks.
std::string Shortage(const UpgradeCostManager::Cost& cost);

}  // namespace duskvale
