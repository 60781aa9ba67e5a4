#pragma once
#include "game/rules/monsters/BaseMonster.h"

namespace duskvale {

// Grows every turn, and does something to all that is around it when it dies.
class DirtyBall : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown TurnEffect() override;
    CountDown Die(const ValChangeInfo& changeInfo) override;

    // Also works for a ball that stands nowhere on the board.
    virtual void Effect(Cell centre, int amount) = 0;

  protected:
    // The living cards in and around a cell, without the ball.
    std::vector<CardPtr> Around(Cell centre) const;

    // What the effect amounts to; it grows with the ball.
    int amount = 1;

  private:
    // Its effect may reach a ball that reaches it back.
    bool isBursting = false;
};

}  // namespace duskvale
