#pragma once
#include <cstdint>
#include <string>

#include "game/protocol/AdRewardType.h"

namespace duskvale {

enum class AdType;

// Some goods that the player gets for an advertisement, as they are now.
struct AdData {
    AdRewardType reward;
    int max = -1;   // that the player can have; -1 for any number
    int num = 0;    // that he has
    int views = 0;  // that are left today
    std::string res, border, title, description;
    // Between two views.
    int cd = 0;                 // seconds
    std::int64_t lastTime = 0;  // Unix milliseconds

    // Milliseconds until the next view; 0 when it may be now.
    std::int64_t Wait() const;
    bool MayWatch() const { return views > 0 && Wait() == 0; }
    // Why it may not be now; empty when it may.
    const char* Refusal() const;
};

class AdManager {
  public:
    // Throws for a kind that there is not.
    static AdData GetAdData(AdType type);
};

}  // namespace duskvale
