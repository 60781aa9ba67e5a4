#pragma once
#include <memory>

#include "game/data/goods/RuneBonus.h"
#include "game/rules/Fwd.h"

namespace duskvale {

struct FuWenData;

// When a kind of rune acts. Those of RoleInit only raise the numbers with which a role enters a run.
enum class FuWenTriggerType {
    None = 0,
    MonsterDie = 1,
    RoleInit = 2,
    PlayerEatCard = 3,
    PlayerMoveEnd = 4,
    PlayerAttack = 5
};

// What the runes that a role wears do in a run: each has a chance at its moments, and then rests for some steps.
class FuwenManager {
  public:
    // Once, when the game begins.
    static void Init();

    // None for a kind that does nothing.
    static FuWenTriggerType GetTriggerType(int kind);
    // A role steps onto a card. True when a rune has taken the card.
    static bool PlayerEatCard(const RolePtr& role, const CardPtr& card);
    // For the rest of the run the role carries this rune in place of its own of the same kind.
    static void TempRuneUpgrade(RoleCard& role, const std::shared_ptr<FuWenData>& rune);
    static RuneBonus GetRuneAttr(const RoleCard& role);
};

}  // namespace duskvale
