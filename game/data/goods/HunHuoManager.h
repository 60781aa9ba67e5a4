#pragma once
#include <cstdint>

namespace duskvale {

struct HunHuoDataVo;

struct StaminaChanged {
    static constexpr const char* Name = "RefreshHunhuo";
};

// The player's stamina between the server's updates: it comes back point by point, up to its maximum.
class HunHuoManager {
  public:
    static int max;
    static int count;
    static int freeCountUsed;     // advertisements watched for it today
    static int diamondAds;        // and those for diamonds
    static int bought;            // of the shop's offer, within its limit
    static std::int64_t prvTime;  // Unix milliseconds from which the next point is counted

    // Begins to count; at each login.
    static void Init();
    // What the server says.
    static void UpdateData(const HunHuoDataVo& data);
    // Each change sends StaminaChanged.
    static void Add(int points);
};

}  // namespace duskvale
