#include "game/rules/items/ItemFamilies.h"

namespace duskvale {

const std::vector<NormalCardClass>& ItemClasses() {
    static const std::vector<NormalCardClass> classes = [] {
        std::vector<NormalCardClass> all;
        for (const auto& family :
             {MeleeWeapons(), ElementalWeapons(), ArmorCards(), FoodCards(), TargetProps(), DamageProps(), BoardProps(),
              RoleProps(), CrystalProps(), DamageMagic(), UtilityMagic(), FloorCards(), MazeCards(), PanelCards()}) {
            all.insert(all.end(), family.begin(), family.end());
        }
        return all;
    }();
    return classes;
}

}  // namespace duskvale
