#pragma once
#include "game/rules/run/ValChange.h"

namespace duskvale {

// A tag that takes damage off a role before it reaches armour and HP.
class IShield {
  public:
    virtual ~IShield() = default;

    // What is left of the change. A mock asks without using anything up.
    virtual ValChangeInfo Hurt(const ValChangeInfo& change, bool isMock) = 0;
    // A shield with 0 or less left is dropped after a hit.
    virtual int Left() const = 0;
    // The role asks the smallest first.
    virtual int Sort() const = 0;
};

}  // namespace duskvale
