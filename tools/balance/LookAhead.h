#pragma once
#include <cstdint>
#include <vector>

#include "game/framework/base/Callback.h"
#include "game/rules/run/PlayerAction.h"

// Computer players that measure how hard a run is. None of them knows what the run will deal or draw next.
namespace duskvale::balance {

// All that the rules allow the local player now. Equal hand cards count once.
std::vector<PlayerAction> AllActions();
// Does it, and lets the board come to rest.
void Act(const PlayerAction& action);

// One option of a decision, as a player with that foresight sees it.
struct Option {
    PlayerAction action;
    double worth = 0;
    // HP and armour that it costs at once, on average.
    double loss = 0;
    // Share of the samples in which it kills at once.
    double death = 0;
};

struct Skill {
    // Actions that are looked ahead.
    int depth;
    // Futures that are tried; each deals other cards.
    int samples;
    // Looks at the way that is left in the level, too.
    bool plans;

    // A newcomer takes what is best at once, and does not see dead ends coming.
    static constexpr Skill Greedy() { return {1, 1, false}; }
    // Most players, after some days.
    static constexpr Skill Usual() { return {2, 1, true}; }
    static constexpr Skill Thinking() { return {3, 2, true}; }
};

class Rehearsal;

// Tries actions on the running run, and takes them back.
class LookAhead {
  public:
    explicit LookAhead(const Skill& skill);

    // What can be done now, best first. Empty when there is nothing.
    std::vector<Option> Options(std::uint32_t seed);

    // Something is only tried: whoever listens to the run must not count it.
    static bool IsTrying();

  private:
    double Best(Rehearsal& rehearsal, int depth);

    const Skill skill;
    Lifetime life;
    // Since the decision.
    int bossesBeaten = 0;
};

}  // namespace duskvale::balance
