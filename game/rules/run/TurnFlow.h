#pragma once
#include "game/framework/time/CountDown.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// What follows when something that a player does has been shown: the whole chain of a move, an attack or a played hand
// card, up to the next turn. The same with a picture and without one.
class TurnFlow {
  public:
    // Once for the process: follows the events by which operations end.
    static void Init();

    // The window of a run opens and closes. Opening one that has been open before goes on with its run.
    static void Open();
    static void Close();

    // A role has arrived on the next cell.
    static void MoveComplete(const RolePtr& role, MoveDir dir);
    // Whether the role's weapon reaches anything in that direction; it is then aimed.
    static bool Aim(const RolePtr& role, MoveDir dir);
    // A role has struck in the direction in which its weapon is aimed.
    static CountDown AttackComplete(const RolePtr& role);
    // The local player plays a card of the hand.
    static CountDown UseHandCard(const RolePtr& role, const NormalCardPtr& card);

    // Every frame in which nothing moves: redraws the board if the run has changed, else lets automatic play go on.
    static void Idle();

    // Whether the player may act: it is his turn and nothing is moving.
    static bool CanOperate();

    // The local role has moved in this turn.
    static bool isMove;
    // The hand card that is being played still counts. A match that moves on without it takes this back.
    static bool isHandCard;
};

}  // namespace duskvale
