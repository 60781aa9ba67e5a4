#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "game/rules/border/PvpLink.h"
#include "game/rules/match/ComputerPlayer.h"

namespace duskvale {

// A computer that plays matches as from a player's own device: all it does it tells. Like the Referee it knows a match
// by what was done in it.
class MatchPlayer : PvpLink {
  public:
    explicit MatchPlayer(std::uint32_t seed, int whims = 4) : computer(seed, whims) {}

    // His next action in a match that stands like this; none when he can do nothing.
    std::optional<PvpActionVo> Act(const GameStartResult& start, int player, const std::vector<PvpActionVo>& done);

  private:
    void SendOperation(const PvpActionVo& action) override { told = action; }

    ComputerPlayer computer;
    std::optional<PvpActionVo> told;
};

}  // namespace duskvale
