#include <gmock/gmock.h>

#include "game/rules/border/Board.h"
#include "tests/board/BoardStage.h"
#include "tests/rules/RecordedRun.h"

namespace duskvale {
namespace {

// With the finger where that can be done.
void Do(BoardStage& stage, const PlayerAction& action) {
    if (action.kind == PlayerAction::Kind::HandCard) return void(TurnFlow::Do(action, By::Player));
    // An armed role strikes what it is led to; only the computer may choose to walk into it.
    const bool walksIntoIt = action.kind == PlayerAction::Kind::Move && TurnFlow::Aim(RoleCard::Me, action.dir);
    walksIntoIt ? Board().AutoMove(action, By::Player) : stage.Drag(action.dir);
}

// The picture decides nothing: what a player does on the board gives the very run that the rules alone give.
TEST(SameRun, WithAndWithoutThePicture) {
    constexpr int runs = 6;
    std::size_t played = 0;
    for (int seed = 1; seed <= runs; ++seed) {
        BoardStage stage;
        const RecordedRun record(seed, 25);
        stage.Open(record.start);
        Board().chooser = [](const std::vector<ViewPtr>& candidates, int count) {
            const auto size = std::min(candidates.size(), static_cast<std::size_t>(std::max(count, 0)));
            return std::vector(candidates.begin(), candidates.begin() + static_cast<std::ptrdiff_t>(size));
        };
        for (std::size_t turn = 0; turn < record.turns.size(); ++turn) {
            ASSERT_TRUE(stage.WaitForTurn()) << "the board stays locked: " << record.Describe(turn);
            ASSERT_EQ(StateText(), record.turns[turn].state) << record.Describe(turn);
            Do(stage, record.turns[turn].action);
            ++played;
        }
        EXPECT_THAT(stage.world.errors, testing::IsEmpty());
    }
    EXPECT_GT(played, 50u);
}

}  // namespace
}  // namespace duskvale
