/*
 * Plays whole runs, one for each seed, and checks that they end, raise no errors, repeat exactly
 * and can be undone. The RunWorld outlives the runs made in it; a SimulatedRun starts its game in
 * the constructor, is driven by Play or by single frames, and closes the game when it is
 * destroyed. The game itself is global state, so results and failure texts are read while that
 * object still lives.
 */
#include <gmock/gmock.h>

#include <cstdio>
#include <cstdlib>

#include "game/data/config/ChapterCfg.h"
#include "game/rules/modes/LevelMapData.h"
#include "tests/rules/SimulatedRun.h"

// Whole runs of the chapter that is shipped, played by the computer.
//     DUSKVALE_RUNS=10000 ./test_rules --gtest_filter=Simulation.*
namespace duskvale {
namespace {

// Text that is not a number gives 0, and then the loops that ask here play no seed.
int RunCount(int usual) {
    const char* count = std::getenv("DUSKVALE_RUNS");
    return count ? std::atoi(count) : usual;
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
        SimulatedRun run(RunWorld::StartAnywhere(seed));
        ASSERT_EQ(run.Play(), "") << Where(seed);
        ASSERT_THAT(world.errors, testing::IsEmpty()) << Where(seed);
        // Inside a TEST the plain name Run would find the member of testing::Test, so the function
        // has to be qualified.
        ++ends[duskvale::Run().gameStatus];
    }
    // A player with a little sense wins some and loses some, or the chapter is not worth playing.
    for (GameStatus end : {GameStatus::Suc, GameStatus::Die}) EXPECT_GT(ends[end], 0);
    std::printf("won %d, died %d, no way out %d\n", ends[GameStatus::Suc], ends[GameStatus::Die],
                ends[GameStatus::NoWayOut]);
}

TEST(Simulation, EveryEndlessRunComesToItsEnd) {
    RunWorld world;
    std::vector<const EndlessCfg*> floors;
    for (const ChapterInfoCfg* chapter : ChapterCfgManager::AllChapter())
        for (const EndlessCfg& floor : chapter->endless) floors.push_back(&floor);
    for (int seed = 1; seed <= RunCount(100); ++seed) {
        const EndlessCfg& floor = *floors[static_cast<std::size_t>(seed) % floors.size()];
        GameStartResult start = RunWorld::Start(seed, floor.lvNo, GameMode::EndLess);
        start.chapter = floor.chapterId;
        // The seed also spreads roles 1 to 5 and life from 20 to 80: seed 7 plays role 3 with 20 +
        // 3 * 20 = 80.
        start.roleInfos[0].roleId = 1 + seed % 5;
        start.roleInfos[0].maxHp = 20 + seed % 4 * 20;
        SimulatedRun run(start);
        ASSERT_EQ(run.Play(), "") << "seed " << seed << ", chapter " << floor.chapterId << ", floor " << floor.lvNo;
        ASSERT_THAT(world.errors, testing::IsEmpty()) << "seed " << seed;
    }
}

// tools/same-runs compares the digest between builds.
TEST(Simulation, ASeedAlwaysGivesTheSameRun) {
    std::uint64_t digests[2] = {};
    for (std::uint64_t& digest : digests) {
        RunWorld world;
        // The count is fixed and does not ask RunCount, so the recorded digest does not depend on
        // the environment.
        for (int seed = 1; seed <= 200; ++seed) {
            SimulatedRun run(RunWorld::StartAnywhere(seed));
            run.Play();
            // Multiplying before adding makes the order of the runs count, not only their sum.
            digest = digest * 31 + run.digest;
        }
    }
    EXPECT_EQ(digests[0], digests[1]);
    RecordProperty("digest", std::to_string(digests[0]));
}

// The king hides from the player, but not for ever.
TEST(Simulation, TheApeKingsLevelCanBeWon) {
    RunWorld world;
    int won = 0;
    for (int seed = 1; seed <= 40; ++seed) {
        GameStartResult start = RunWorld::Start(seed, 1);
        start.chapter = 2;
        start.roleInfos[0].maxHp = 900;
        SimulatedRun run(start);
        ASSERT_EQ(run.Play(), "") << Where(seed);
        if (duskvale::Run().gameStatus == GameStatus::Suc) ++won;
    }
    // At least 36 of the 40 runs must be won.
    EXPECT_GT(won, 35);
}

TEST(Simulation, UndoneStepsCanBePlayedAgain) {
    RunWorld world;
    // A generator of its own, so that choosing when to undo takes no number from the run.
    TinyMT32Random random(1);
    for (int seed = 1; seed <= RunCount(200); ++seed) {
        SimulatedRun run(RunWorld::StartAnywhere(seed));
        while (!run.IsOver()) {
            ASSERT_TRUE(run.Frame());
            if (run.IsOver() || !TurnFlow::CanOperate() || duskvale::Run().GetStep() == 0 || random.Next(8) != 0)
                continue;
            // At step 5 this undoes 1 to 5 steps, from step 12 on 1 to 12, so no more than were
            // made. After the replay the loop goes on from the same state.
            const int steps = 1 + random.Next(std::min(duskvale::Run().GetStep(), 12));
            ASSERT_TRUE(run.UndoAndReplay(steps)) << Where(seed) << ", " << steps << " steps";
            ASSERT_EQ(run.Fault(), "") << Where(seed);
        }
    }
}

}  // namespace
}  // namespace duskvale
