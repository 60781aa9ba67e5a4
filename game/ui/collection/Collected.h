#pragma once
#include "game/data/config/CollectionCfgManager.h"

namespace duskvale {

// How much of a collection the player has, and how much there is.
struct Collected {
    int now = 0;
    int total = 0;
    static Collected Of(CollectionCfg::Type type);
};

// Whether a milestone of the collection is reached and its reward not yet taken: for the red marks.
bool HasNewReward(CollectionCfg::Type type);

}  // namespace duskvale
