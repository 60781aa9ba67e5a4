#include <gtest/gtest.h>

#include "game/rules/match/Referee.h"
#include "tests/rules/MatchPlayer.h"
#include "tests/rules/SimulatedRun.h"

// A process plays many runs: a player's of different kinds, and the server's a whole match for each action.
namespace duskvale {
namespace {

// Runs of all modes in turn. Every level deals everything, so that each run leaves as much behind as it can.
std::uint64_t Play(int seed) {
    GameStartResult start = RunWorld::StartAnywhere(seed);
    start.roleInfos[0].maxHp = 200;
    switch (seed % 4) {
        case 0:
            start = RunWorld::Start(seed, 1 + seed / 4 % 5, GameMode::EndLess);
            start.roleInfos[0].maxHp = 60;
            break;
        case 1: {
            // The fourth is a maze, in which a player without a memory may wander for ever.
            constexpr int challenges[] = {1, 2, 3, 5, 6, 7};
            start = RunWorld::Start(seed, challenges[seed / 4 % 6], GameMode::DailyChallenge);
            break;
        }
        case 2: {
            start = RunWorld::Start(seed, 1, GameMode::PvP);
            start.roleInfos.push_back(start.roleInfos[0]);
            start.roleInfos[1].userId = RunWorld::UserId + 1;
            std::vector<PvpActionVo> done;
            MatchPlayer computer(static_cast<std::uint32_t>(seed));
            std::string digests;
            Referee::State state = Referee::Play(start, RunWorld::UserId, done);
            while (state.loser == 0 && done.size() < 20) {
                const auto action = computer.Act(start, state.nextPlayer, done);
                if (!action) break;
                done.push_back(*action);
                state = Referee::Play(start, state.nextPlayer, done);
                digests += state.digest;
            }
            GlobalData::Instance->nowUserId = RunWorld::UserId;
            return std::hash<std::string>()(digests);
        }
        default:
            break;
    }
    SimulatedRun run(start);
    run.Play();
    return run.digest;
}

TEST(RunAfterRun, IsThatOfItsSeedAlone) {
    constexpr int runs = 24;
    std::vector<std::uint64_t> alone;
    for (int seed = 1; seed <= runs; ++seed) {
        const RunWorld world(RunWorld::Deal::Everything);
        alone.push_back(Play(seed));
    }
    const RunWorld world(RunWorld::Deal::Everything);
    for (int seed = 1; seed <= runs; ++seed)
        EXPECT_EQ(Play(seed), alone[static_cast<std::size_t>(seed - 1)]) << "seed " << seed;
}

}  // namespace
}  // namespace duskvale
