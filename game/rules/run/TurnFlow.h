#pragma once
#include <vector>

#include "game/framework/time/CountDown.h"
#include "game/rules/run/PlayerAction.h"

namespace duskvale {

class Lifetime;

// The one road of all that players do in a run. What follows an action is the whole chain of a move, an attack or a
// played hand card, up to the next turn: the same with a picture and without one, and whoever has decided it.
class TurnFlow {
  public:
    // Once, when the game begins: follows the events by which operations end.
    static void Init();

    // The window of a run opens and closes. The run ends with it; what it has come to can still be asked.
    static void Open();
    static void Close();

    // Does it, notes it in the run's log, and lets a match tell the other side. An action that is not possible now is
    // left out. Ends with the turn or the effect.
    static CountDown Do(const PlayerAction& action, By by);
    // Whether the role's weapon reaches anything in that direction; it is then aimed.
    static bool Aim(const RolePtr& role, MoveDir dir);
    // Plays a run again that has just been opened from the same start record: each action as soon as it may be done.
    static void Replay(const std::vector<PlayerAction>& log);

    // Every frame in which nothing moves: redraws the board if the run has changed, else lets automatic play or a
    // record go on.
    static void Idle();

    // Whether the player may act: it is his turn and nothing is moving.
    static bool CanOperate();

    // A match has moved on without what is being done here: the other side does not hear of the move, and the hand card
    // does not count.
    static void Withdraw();
    // Lives until then, and no longer than the run. Who plays a hand card once he may watches it meanwhile.
    static const Lifetime& Standing();
};

}  // namespace duskvale
