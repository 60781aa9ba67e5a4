#pragma once
#include "game/rules/Fwd.h"

namespace duskvale {

// What the local player's kills bring beyond the board: experience, souls, memory fragments, and the loot of an endless
// run's masters.
class KillRewards {
  public:
    // Once, when the game begins.
    static void Init();

  private:
    static void SelfKillMonster(const RolePtr& killer, const MonsterPtr& monster);
};

}  // namespace duskvale
