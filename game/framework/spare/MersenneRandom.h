#pragma once
#include <cstdint>
#include <random>

#include "game/framework/time/TimeUtil.h"

namespace duskvale {

// A generator with a long memory, for what nobody replays.
class MT19937Random {
  public:
    // Seeded with the present second, or as it is told.
    MT19937Random() : MT19937Random(static_cast<std::uint32_t>(TimeUtil::GetNowTime() / 1000)) {}
    explicit MT19937Random(std::uint32_t seed) : state(seed) {}

    std::uint32_t NextUInt() { return static_cast<std::uint32_t>(state()); }
    // In [0, 1).
    double NextDouble() { return NextUInt() * 0x1p-32; }

  private:
    std::mt19937 state;
};

// One of them for the whole process, which draws the same in every process.
class MTRandom {
  public:
    static double NextDouble() {
        static MT19937Random random(4327);
        return random.NextDouble();
    }
};

}  // namespace duskvale
