#include <gmock/gmock.h>

#include "tests/rules/RecordedRun.h"
#include "tests/rules/SlowBoard.h"

namespace duskvale {
namespace {

struct Play {
    const char* name;
    RunWorld::Deal deal;
    int maxHp;
};

class SlowBoardTest : public testing::TestWithParam<Play> {};

// However long pictures take, a seed and its moves give the same run.
TEST_P(SlowBoardTest, ChangesNothing) {
    RunWorld world(GetParam().deal);
    const char* count = std::getenv("DUSKVALE_RUNS");
    const int runs = count ? std::atoi(count) : 300;
    for (int seed = 1; seed <= runs; ++seed) {
        const RecordedRun record(seed, 1000, GetParam().maxHp);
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

INSTANTIATE_TEST_SUITE_P(Runs, SlowBoardTest,
                         testing::Values(Play{"Shipped", RunWorld::Deal::AsShipped, 0},
                                         Play{"Long", RunWorld::Deal::AsShipped, 120},
                                         Play{"WithEverything", RunWorld::Deal::Everything, 120}),
                         [](const auto& info) { return info.param.name; });

}  // namespace
}  // namespace duskvale
