#pragma once
#include <cstdint>
#include <optional>

#include "game/framework/base/TinyMT32Random.h"
#include "game/rules/run/PlayerAction.h"

namespace duskvale {

// Plays by simple sense: avoids what would kill, strikes what a weapon reaches, eats when hurt, and else takes what
// looks best, sometimes anything. Its own seed, so that it never touches the run's numbers.
class ComputerPlayer {
  public:
    // The greater its whims, the more often it takes something else than the best.
    explicit ComputerPlayer(std::uint32_t seed, int whims = 4) : random(seed), whims(whims) {}

    // None when there is nothing that it can do.
    std::optional<PlayerAction> Choose();

  private:
    TinyMT32Random random;
    const int whims;
};

}  // namespace duskvale
