#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/framework/base/OrderedMap.h"
#include "game/framework/time/CountDown.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// Whom the damage of a formula hits: all monsters, the strongest or the weakest, but never a boss.
enum class CrystalHurtTargetType { Monster_All = 0, Monster_Max_Val = 1, Monster_Min_Val = 2 };

// What three crystals give.
struct Formula {
    int Id = 0;
    int ArmorVal = 0;
    int HpVal = 0;
    std::vector<int> CardIds;
    std::string Remark;
    // Whatever else it does; may be empty.
    std::function<CountDown(const RolePtr& role)> AdditionEffect;
    int HurtVal = 0;
    CrystalHurtTargetType HurtTargetType = CrystalHurtTargetType::Monster_All;
    int BossHurtVal = 0;
};

// Three crystals make a formula: their colour digits, in the order in which they were taken, are its key.
class RoleCrystalUtils {
  public:
    static const OrderedMap<std::string, Formula> AllFormula;

    // Uses up three crystals, for a known formula or for nothing. Does nothing with fewer.
    static CountDown CheckFormula(const RolePtr& role);
    // Ends when the blows and the effect of the formula have.
    static CountDown DoCorrectFormula(const RolePtr& role, const std::string& key, const Formula& formula);
};

}  // namespace duskvale
