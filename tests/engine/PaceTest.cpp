#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/Pace.h"

namespace engine {
namespace {

struct Shown {
    double speed = 0;           // 1: as fast as the clock
    double frames = 0;          // drawn in a second
    std::vector<int> onScreen;  // steps that came with each refresh of the display
};

// The engine's loop on a display that takes a frame with each of its refreshes, some of them up to a millisecond late.
Shown Play(double hertz) {
    constexpr double seconds = 120, drawing = 0.003, oversleep = 0.0001, jitter = 0.001;
    Pace pace;
    Shown shown;
    double now = 0;
    int steps = 0, frames = 0;
    while (now < seconds) {
        if (const double rest = pace.Rest(now); rest > 0) now += rest + oversleep;
        const int due = pace.Steps(now);
        steps += due;
        ++frames;
        const double refresh = std::ceil((now + drawing) * hertz);
        now = refresh / hertz + jitter * (frames % 7) / 6;
        shown.onScreen.resize(static_cast<std::size_t>(refresh) + 1);
        shown.onScreen.back() = due;
    }
    shown.speed = steps * Pace::step / now;
    shown.frames = frames / now;
    return shown;
}

TEST(PaceTest, IsThatOfTheClockOnEveryDisplay) {
    for (const double hertz : {50.0, 56.0, 59.94, 60.0, 60.3, 65.0, 72.0, 75.0, 90.0, 120.0, 144.0, 165.0, 240.0}) {
        SCOPED_TRACE(hertz);
        const Shown shown = Play(hertz);
        EXPECT_NEAR(shown.speed, 1, 0.01);
        EXPECT_LE(shown.frames, 61);
        // As evenly as the display can: no refresh has two steps more than another.
        const auto [least, most] = std::minmax_element(shown.onScreen.begin() + 100, shown.onScreen.end());
        EXPECT_LE(*most - *least, std::abs(hertz - 60) < 0.5 ? 0 : 1);
    }
}

TEST(PaceTest, GoesOnWhereItWasAfterAHalt) {
    Pace pace;
    for (const double now : {0.0, 1000.0}) {
        EXPECT_EQ(pace.Rest(now), 0);
        EXPECT_LE(pace.Steps(now), 6);
        EXPECT_NEAR(pace.Rest(now), Pace::step, Pace::step / 50);
    }
}

}  // namespace
}  // namespace engine
