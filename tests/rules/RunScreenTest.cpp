#include "game/rules/border/RunScreen.h"
#include "tests/rules/BoardFixture.h"

namespace duskvale {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

using RunScreenTest = BoardTest;

// A window that forgets to ask is a mistake. Without one there is nobody to ask, and the run goes on.
TEST_F(RunScreenTest, OnlyAWindowMissesWhatItDoesNotAnswer) {
    Start();
    EXPECT_TRUE(RunScreen::Now().OpenStore(1).IsFinished());
    EXPECT_THAT(world.errors, IsEmpty());
    {
        RunScreen window;
        RunScreen::Use(&window);
        BaseMapData::isFastMode = true;
        RunScreen::Now().OpenStore(1);
        BaseMapData::isFastMode = false;
        EXPECT_THAT(world.errors, IsEmpty()) << "a match that is caught up asks nothing";
        EXPECT_TRUE(RunScreen::Now().OpenStore(1).IsFinished());
        EXPECT_THAT(world.errors, ElementsAre(HasSubstr("run OpenStore")));
        world.errors.clear();
    }
    RunScreen::Now().OpenStore(1);
    EXPECT_THAT(world.errors, IsEmpty()) << "the window has gone";
}

}  // namespace
}  // namespace duskvale
