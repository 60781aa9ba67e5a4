#pragma once

namespace duskvale {

// The kinds of runes, in the table "fuwen".
struct RuneIds {
    enum Id : int {
        Greed = 1,
        OtherworldGate = 2,
        Capacity = 3,
        Life = 4,
        Armour = 5,
        WeaponMaster = 6,
        HandMaster = 7,
        Recovery = 8,
    };
};

}  // namespace duskvale
