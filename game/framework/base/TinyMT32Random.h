#pragma once
#include <array>
#include <cstdint>
#include <vector>

namespace duskvale {

// The generator of everything that affects play: TinyMT32 with its three tuning parameters 0. Both sides of a match
// and every replay must draw the same numbers, so each conversion below is exact.
class TinyMT32Random {
  public:
    // Seeded from the clock, for what nobody replays.
    TinyMT32Random();
    // With `isBack` the generator can be rewound by Recover.
    explicit TinyMT32Random(std::uint32_t seed, bool isBack = false);

    void Init(std::uint32_t seed, std::uint32_t mat1 = 0, std::uint32_t mat2 = 0, std::uint32_t tmat = 0);

    std::uint32_t NextUInt();
    // 0 .. 2^31 - 1
    std::int32_t Next();
    // 0 .. max - 1
    std::int32_t Next(std::int32_t max);
    // min .. max - 1
    std::int32_t Next(std::int32_t min, std::int32_t max);
    // Both in [0, 1).
    double NextDouble();
    float NextFloat();
    // In [1, 2): the present state as a number, without a step to the next.
    float NextFloat2() const;

    // Back or forward to the state of the time when `count` was `step`.
    void Recover(std::int32_t step);

    // Recorded states: the draws since seeding + 1. Stays 0 without history.
    std::int32_t count = 0;
    std::uint32_t seed = 0;

  private:
    using Status = std::array<std::uint32_t, 4>;

    void NextState();
    std::uint32_t GenNext() const;
    void Record();

    Status status{};
    std::uint32_t mat1 = 0, mat2 = 0, tmat = 0;
    bool isBack = false;
    std::vector<Status> historyStatus;
};

}  // namespace duskvale
