#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/framework/base/OrderedMap.h"
#include "game/framework/time/CountDown.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// What three crystals give.
struct Formula {
    int Id = 0;
    int ArmorVal = 0;
    int HpVal = 0;
    std::vector<int> CardIds;
    std::string Remark;
    // Whatever else it does; may be empty.
    std::function<CountDown(const RolePtr& role)> AdditionEffect;
};

// Three crystals make a formula: their colour digits, in the order in which they were taken, are its key.
class RoleCrystalUtils {
  public:
    static const OrderedMap<std::string, Formula> AllFormula;

    // Uses up three crystals, for a known formula or for nothing. Does nothing with fewer.
    static CountDown CheckFormula(const RolePtr& role);
};

}  // namespace duskvale
