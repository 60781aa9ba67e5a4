#include <gmock/gmock.h>

#include <cstdio>
#include <cstdlib>

#include "game/rules/run/LevelMapData.h"
#include "tests/rules/SimulatedRun.h"

// Whole runs of the chapter that is shipped, played by the computer.
//     DUSKVALE_RUNS=10000 ./test_rules --gtest_filter=Simulation.*
namespace duskvale {
namespace {

int RunCount(int usual) {
    const char* count = std::getenv("DUSKVALE_RUNS");
    return count ? std::atoi(count) : usual;
}

// Chapter and node of all places. In the last ones there are crystals, which a role keeps when steps are undone.
constexpr int places[][2] = {{1, 1}, {1, 2}, {1, 3}, {1, 4}, {1, 5}, {2, 1}, {3, 1},
                             {3, 2}, {4, 1}, {5, 1}, {5, 2}, {1, 6}, {2, 2}, {4, 2}};
constexpr int allPlaces = 14, withoutCrystals = 11;

// The places in turn, for all roles at all difficulties. Later chapters are for those who have come a long way.
GameStartResult Start(int seed, int placeCount = allPlaces) {
    const auto [chapter, node] = places[seed % placeCount];
    GameStartResult start = RunWorld::Start(seed, node);
    start.chapter = chapter;
    start.difficult = static_cast<LevelDifficultyMode>(seed / placeCount % 3);
    start.roleInfos[0].roleId = 1 + seed / placeCount / 3 % 5;
    start.roleInfos[0].maxHp = chapter == 1 ? 20 : 40;
    for (int card : {11, 14, 45, 47, 63, 66, 67, 68, 69, 72}) start.cardIds.push_back(card);
    return start;
}

std::string Where(int seed) {
    const LevelMapData& run = *LevelMapData::Instance();
    return "seed " + std::to_string(seed) + ", level " + std::to_string(run.mapLevel) + ", turn " +
           std::to_string(run.stepCount);
}

TEST(Simulation, EveryRunComesToItsEnd) {
    RunWorld world;
    std::map<GameStatus, int> ends;
    for (int seed = 1; seed <= RunCount(500); ++seed) {
        SimulatedRun run(Start(seed));
        ASSERT_EQ(run.Play(), "") << Where(seed);
        ASSERT_THAT(world.errors, testing::IsEmpty()) << Where(seed);
        ++ends[run.Run().gameStatus];
    }
    // A player with a little sense wins some and loses some, or the chapter is not worth playing.
    for (GameStatus end : {GameStatus::Suc, GameStatus::Die}) EXPECT_GT(ends[end], 0);
    std::printf("won %d, died %d, no way out %d\n", ends[GameStatus::Suc], ends[GameStatus::Die],
                ends[GameStatus::NoWayOut]);
}

// tools/same-runs compares the digest between builds.
TEST(Simulation, ASeedAlwaysGivesTheSameRun) {
    std::uint64_t digests[2] = {};
    for (std::uint64_t& digest : digests) {
        RunWorld world;
        for (int seed = 1; seed <= 200; ++seed) {
            SimulatedRun run(Start(seed));
            run.Play();
            digest = digest * 31 + run.digest;
        }
    }
    EXPECT_EQ(digests[0], digests[1]);
    RecordProperty("digest", std::to_string(digests[0]));
}

TEST(Simulation, UndoneStepsCanBePlayedAgain) {
    RunWorld world;
    TinyMT32Random random(1);
    for (int seed = 1; seed <= RunCount(200); ++seed) {
        SimulatedRun run(Start(seed, withoutCrystals));
        while (!run.IsOver()) {
            ASSERT_TRUE(run.Frame());
            if (run.IsOver() || !TurnFlow::CanOperate() || run.Run().GetStep() == 0 || random.Next(8) != 0) continue;
            const int steps = 1 + random.Next(std::min(run.Run().GetStep(), 12));
            ASSERT_TRUE(run.UndoAndReplay(steps)) << Where(seed) << ", " << steps << " steps";
            ASSERT_EQ(run.Fault(), "") << Where(seed);
        }
    }
}

}  // namespace
}  // namespace duskvale
