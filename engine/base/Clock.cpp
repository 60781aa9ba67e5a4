#include "engine/base/Clock.h"

#include <atomic>
#include <chrono>

namespace engine {
namespace {

std::atomic<bool> held = false;
std::atomic<std::int64_t> heldUnixMs = 0;
std::atomic<std::int64_t> heldMonotonicUs = 0;

template <class Source>
std::int64_t Microseconds() {
    return std::chrono::duration_cast<std::chrono::microseconds>(Source::now().time_since_epoch()).count();
}

}  // namespace

std::int64_t Clock::UnixMs() {
    return held ? heldUnixMs.load() : Microseconds<std::chrono::system_clock>() / 1000;
}

std::int64_t Clock::MonotonicUs() {
    return held ? heldMonotonicUs.load() : Microseconds<std::chrono::steady_clock>();
}

void Clock::Hold(std::int64_t unixMs) {
    heldMonotonicUs = MonotonicUs();
    heldUnixMs = unixMs;
    held = true;
}

void Clock::Advance(std::int64_t ms) {
    heldUnixMs += ms;
    heldMonotonicUs += ms * 1000;
}

void Clock::Reset() {
    held = false;
}

}  // namespace engine
