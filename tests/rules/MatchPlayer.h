#pragma once
#include <optional>
#include <vector>

#include "game/rules/run/PvpLink.h"
#include "game/rules/run/Referee.h"
#include "tests/rules/ComputerPlayer.h"
#include "tests/rules/RunFixture.h"

namespace duskvale {

// A computer that plays matches at a player's own device, which tells what it does. Needs a RunWorld.
class MatchPlayer : PvpLink {
  public:
    explicit MatchPlayer(int seed) : computer(static_cast<std::uint32_t>(seed)) { PvpLink::Use(this); }
    ~MatchPlayer() override { PvpLink::Use(nullptr); }

    // His next action in a match that stands like this; none when he can do nothing.
    std::optional<PvpActionVo> Act(const GameStartResult& start, int player, const std::vector<PvpActionVo>& done) {
        Referee::Play(start, player, done);
        told.reset();
        if (const auto action = computer.Choose()) TurnFlow::Do(*action, By::Player);
        for (int frame = 0; frame < 3; ++frame) {
            FM::Update();
            TurnFlow::Idle();
        }
        return told;
    }

  private:
    void SendOperation(const PvpActionVo& action) override { told = action; }

    ComputerPlayer computer;
    std::optional<PvpActionVo> told;
};

}  // namespace duskvale
