#pragma once
#include <cstdint>

namespace engine {

// The clock that the whole program goes by. A test holds it and moves it by hand. Only what paces the frames, or
// measures how long something takes, reads the device's time by itself.
class Clock {
  public:
    // The device's date and time as Unix milliseconds. The player can set it back.
    static std::int64_t UnixMs();
    // Milliseconds that only ever grow; for delays, intervals and time-outs.
    static std::int64_t MonotonicMs() { return MonotonicUs() / 1000; }
    static std::int64_t MonotonicUs();

    // Stops both clocks, the date at `unixMs`. From now on only Advance moves them.
    static void Hold(std::int64_t unixMs);
    static void Advance(std::int64_t ms);
    // Back to the device's time.
    static void Reset();
};

}  // namespace engine
