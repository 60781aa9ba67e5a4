#pragma once
#include <string>

#include "game/data/config/Enums.h"

namespace duskvale {

// What the statistics ask of the run that they count. The run model answers; without a run these defaults do.
class RunFacts {
  public:
    virtual ~RunFacts() = default;

    virtual int StepCount() const { return 0; }
    virtual int TurnInLevel() const { return 0; }
    virtual GameMode Mode() const { return GameMode::None; }
    // The kind of the level's boss, 0 without one.
    virtual int LevelBoss() const { return 0; }
    virtual bool HasLivingMonster() const { return false; }

    // The local player's role.
    virtual bool IsRoleDead() const { return false; }
    virtual int RoleArmor() const { return 0; }
    virtual int RoleMaxHp() const { return 0; }
    virtual bool RoleHasTag(const std::string& /*tagId*/) const { return false; }
};

}  // namespace duskvale
