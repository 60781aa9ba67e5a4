#include "engine/draw/Belt.h"
#include "tests/engine/draw/Drawn.h"

namespace engine {
namespace {

using RGB = std::array<int, 3>;
const RGB black{0, 0, 0}, red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255}, white{255, 255, 255};

TEST_F(Drawn, LaterAndHigherOrdersCoverEarlierOnes) {
    Show({0, 0}, {100, 100}, {1, 0, 0, 1});
    Show({50, 0}, {100, 100}, {0, 1, 0, 1});
    Show({100, 0}, {100, 100}, {0, 0, 1, 1}).object().SetOrder(-490);
    Shoot();
    EXPECT_EQ(At(-20, 0), red);
    EXPECT_EQ(At(20, 0), green);
    EXPECT_EQ(At(80, 0), green);
    EXPECT_EQ(At(130, 0), blue);
    EXPECT_EQ(At(300, 0), black);
}

}  // namespace
}  // namespace engine
