#include <gmock/gmock.h>

#include <fstream>
#include <iterator>

#include "game/protocol/Kinds.h"
#include "game/protocol/ModeGates.h"

namespace duskvale {
namespace {

// A picture cannot ask.
TEST(ModeGatesTest, TheAnnouncementOfTheTrialsSaysWhatOpensThem) {
    std::ifstream file("../content/art/sprites/notices.json");
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    EXPECT_THAT(text, testing::HasSubstr(ModeGate::Of(GameMode::DailyChallenge)->hint));
}

}  // namespace
}  // namespace duskvale
