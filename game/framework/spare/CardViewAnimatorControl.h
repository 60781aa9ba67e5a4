#pragma once
#include "engine/scene/Component.h"
#include "game/framework/base/Callback.h"

namespace duskvale {

// Hands the events of a card's animator to the view of that card.
class CardViewAnimatorControl : public engine::Component {
  public:
    Callback ShakeComplete;  // the card lies still again
    Callback HideArmor;      // the last piece of its armour has gone

    void OnCreate() override;
};

}  // namespace duskvale
