#pragma once
#include "game/framework/base/OrderedMap.h"

namespace duskvale {

// What the next step of a role, card or rune costs: goods id to count. Null at the top level.
class UpgradeCostManager {
  public:
    using Cost = OrderedMap<int, int>;
    static const Cost* GetRoleUpgradeCost(int roleId, int level);
    // Level 0 is a card that is not unlocked yet.
    static const Cost* GetCardUpgradeCost(int cardId, int level);
    static const Cost* GetFuWenUpgradeCost(int quality, int star);
};

}  // namespace duskvale
