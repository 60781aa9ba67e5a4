#include "game/rules/match/MatchPlayer.h"

#include "game/rules/match/Referee.h"
#include "game/rules/run/TurnFlow.h"

namespace duskvale {

std::optional<PvpActionVo> MatchPlayer::Act(const GameStartResult& start, int player,
                                            const std::vector<PvpActionVo>& done) {
    Referee::Play(start, player, done);
    told.reset();
    const auto action = computer.Choose();
    if (!action) return std::nullopt;
    PvpLink::Use(this);
    TurnFlow::Do(*action, By::Player);
    Referee::Settle();
    PvpLink::Use(nullptr);
    return told;
}

}  // namespace duskvale
