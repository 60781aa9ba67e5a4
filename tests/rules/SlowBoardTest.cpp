#include <gmock/gmock.h>

#include <cstdlib>
#include <numeric>

#include "tests/rules/RecordedRun.h"
#include "tests/rules/SlowBoard.h"

namespace duskvale {
namespace {

struct Play {
    const char* name;
    RunWorld::Deal deal;
    int maxHp;
};

int Setting(const char* name, int usual) {
    const char* text = std::getenv(name);
    return text ? std::atoi(text) : usual;
}

class SlowBoardTest : public testing::TestWithParam<Play> {};

// However long pictures take, a seed and its moves give the same run.
//     DUSKVALE_FIRST=20001 DUSKVALE_RUNS=5000 ./test_rules --gtest_filter=*SlowBoard*
TEST_P(SlowBoardTest, ChangesNothing) {
    RunWorld world(GetParam().deal);
    const int first = Setting("DUSKVALE_FIRST", 1);
    std::vector<int> seeds(static_cast<std::size_t>(Setting("DUSKVALE_RUNS", 300)));
    std::iota(seeds.begin(), seeds.end(), first);
    // These have differed once, in ways that few runs come to.
    if (first == 1) seeds.insert(seeds.end(), {9328, 27778, 33325, 63634, 76244, 205224, 283016});
    for (int seed : seeds) {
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
