#pragma once
#include <string>

namespace duskvale {

// What the player has and what is needed: "3/5", the first in green where it is enough and else in red.
inline std::string PriceText(int owned, int need) {
    return std::string("<color=#") + (owned < need ? "ff0000" : "00ff00") + ">" + std::to_string(owned) + "</color>/" +
           std::to_string(need);
}

}  // namespace duskvale
