#pragma once
#include <algorithm>
#include <cmath>

namespace engine {

// When the steps of the game are due: 60 in each second of the clock, whatever the display does. All times in seconds.
class Pace {
  public:
    static constexpr double step = 1.0 / 60;

    // How long the next frame has to wait: nothing moves between two steps, so that it would show nothing new.
    double Rest(double now) {
        const double late = now - due_;
        if (late < -near) return -late;
        // A display of about 60 Hz sets the pace: no picture is shown twice or left out.
        if (late < near) due_ += std::clamp(late, -pull, pull);
        return 0;
    }

    // How many steps the frame that begins now has to make up for. After a halt the game goes on where it was.
    int Steps(double now) {
        constexpr int most = 6;
        const int steps = std::max(1, static_cast<int>((now - due_ + near) / step) + 1);
        due_ = steps > most ? now + step : due_ + steps * step;
        return std::min(steps, most);
    }

  private:
    static constexpr double near = step / 10;
    static constexpr double pull = step / 100;  // so much faster or slower may a display make the game
    double due_ = 0;
};

}  // namespace engine
