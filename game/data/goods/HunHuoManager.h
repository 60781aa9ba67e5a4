#pragma once
#include <cstdint>

namespace duskvale {

struct HunHuoDataVo;

// The player's stamina between the server's updates: it comes back point by point, up to its maximum.
class HunHuoManager {
  public:
    static inline int max = 100;
    static inline int count = 0;
    static inline int freeCountUsed = 0;     // advertisements watched for it today
    static inline std::int64_t prvTime = 0;  // Unix milliseconds from which the next point is counted

    // Begins to count; at each login.
    static void Init();
    // What the server says.
    static void UpdateData(const HunHuoDataVo& data);
    // Each change sends "RefreshHunhuo".
    static void Add(int points);
    static void Reset();

  private:
    static void Recover();
    static inline std::int64_t autoResumeTime = 0;  // of the last look
};

}  // namespace duskvale
