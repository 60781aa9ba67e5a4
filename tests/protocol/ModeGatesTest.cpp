#include <gmock/gmock.h>

#include <fstream>
#include <iterator>

#include "engine/base/Json.h"
#include "game/protocol/Kinds.h"
#include "game/protocol/ModeGates.h"

namespace duskvale {
namespace {

std::string Read(const char* path) {
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
}

// A picture cannot ask.
TEST(ModeGatesTest, TheAnnouncementOfTheTrialsSaysWhatOpensThem) {
    const ModeGate& gate = *ModeGate::Of(GameMode::DailyChallenge);
    std::string chapterName;
    for (const auto& chapter : engine::Json::parse(Read("../content/tables/chapterCfg.json")))
        if (chapter["chapterId"] == gate.chapter) chapterName = chapter["name"];
    ASSERT_FALSE(chapterName.empty());
    EXPECT_THAT(Read("../content/art/sprites/notices.json"), testing::HasSubstr(gate.Hint(chapterName)));
}

}  // namespace
}  // namespace duskvale
