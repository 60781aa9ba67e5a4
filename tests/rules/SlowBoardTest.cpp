#include <gmock/gmock.h>

#include "tests/rules/RecordedRun.h"
#include "tests/rules/SlowBoard.h"

namespace duskvale {
namespace {

// However long pictures take, a seed and its moves give the same run.
TEST(SlowBoard, ChangesNothing) {
    RunWorld world;
    const char* count = std::getenv("DUSKVALE_RUNS");
    const int runs = count ? std::atoi(count) : 500;
    for (int seed = 1; seed <= runs; ++seed) {
        const RecordedRun record(seed, 1000);
        SlowBoard board(static_cast<std::uint32_t>(seed));
        GameLogic::StartNewGame(record.start);
        TurnFlow::Open();
        for (std::size_t turn = 0; turn < record.turns.size(); ++turn) {
            constexpr int tooLong = 1000;
            int frames = 0;
            do {
                FM::Update();
                board.Frame();
                TurnFlow::Idle();
            } while (!TurnFlow::CanOperate() && ++frames < tooLong);
            ASSERT_LT(frames, tooLong) << "the run hangs: " << record.Describe(turn);
            ASSERT_EQ(StateText(), record.turns[turn].state) << record.Describe(turn);
            TurnFlow::Do(record.turns[turn].action, By::Player);
        }
        TurnFlow::Close();
        FM::Update();
    }
    EXPECT_THAT(world.errors, testing::IsEmpty());
}

}  // namespace
}  // namespace duskvale
