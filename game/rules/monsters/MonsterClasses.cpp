/*
 * Joins the plain NormalMonster and the classes from the family functions into the one list that
 * MonsterClasses() hands out. The list is put together on the first call, and later calls get the
 * same vector.
 */
#include "game/rules/monsters/MonsterFamilies.h"

namespace duskvale {
namespace {

// Stands and hits.
class NormalMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;
};

}  // namespace

const std::vector<MonsterClass>& MonsterClasses() {
    // The lambda runs once, and the language guards this first run against other threads. The
    // vector is const and lives until the program ends, so the returned reference stays valid.
    static const std::vector<MonsterClass> classes = [] {
        std::vector<MonsterClass> all = {MonsterClass::Of<NormalMonster>("NormalMonster")};
        // A family that is not named here stays out of the list, even if it is declared and
        // defined. The order here is the order of the result, and nothing filters out a class that
        // comes twice.
        for (const auto& family : {Attackers(),
                                   ChangingMonsters(),
                                   DeathEffectMonsters(),
                                   Slimes(),
                                   DrainerAndTree(),
                                   Apes(),
                                   MysticMonsters(),
                                   GreedyMonsters(),
                                   ElephantsAndHunters(),
                                   BlueFlameLord(),
                                   FlameMonsters(),
                                   MarkingBosses(),
                                   SoulMachine(),
                                   BetaFamily(),
                                   PrincessAndGuards(),
                                   QueenAndIllusions(),
                                   Sage(),
                                   CurseWitch(),
                                   DirtyBalls(),
                                   VoidMonsters(),
                                   Furnace(),
                                   Spiders()}) {
            all.insert(all.end(), family.begin(), family.end());
        }
        return all;
    }();
    return classes;
}

}  // namespace duskvale
