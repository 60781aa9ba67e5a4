#include "game/data/goods/RuneBonus.h"

#include "game/data/ids/RuneIds.h"

namespace duskvale {

void RuneBonus::Add(int kind, int val) {
    if (kind == RuneIds::Capacity) Add(FuWenProperty::HandCard, val);
    if (kind == RuneIds::Life) Add(FuWenProperty::Hp2, val);
    if (kind == RuneIds::Armour) Add(FuWenProperty::Def1, val);
}

int RuneBonus::Of(FuWenProperty property) const {
    const auto found = sums.find(property);
    return found == sums.end() ? 0 : found->second;
}

}  // namespace duskvale
