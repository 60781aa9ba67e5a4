#pragma once
#include "engine/scene/Component.h"

namespace duskvale {

// A part of the run's window that takes presses of its cards away from the board: the hand, the store.
class ControlSubPanel : public engine::Component {
  public:
    // The object whose card was pressed. False: the press stays the board's.
    virtual bool TouchBegin(engine::Object& target) = 0;
    // Every frame until the finger goes up, and then once.
    virtual void TouchMove() = 0;
    virtual void TouchEnd() = 0;
    // The run has raised the level of that kind of card.
    virtual void CardUpgrade(int cardId) = 0;
};

}  // namespace duskvale
