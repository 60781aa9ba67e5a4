#pragma once
#include <string>

namespace duskvale {

// What the statistics ask of the run that they count. The run model answers; without a run these defaults do.
class RunFacts {
  public:
    virtual ~RunFacts() = default;

    virtual int StepCount() const { return 0; }
    virtual int TurnInLevel() const { return 0; }
    // A daily challenge is played.
    virtual bool IsChallenge() const { return false; }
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
