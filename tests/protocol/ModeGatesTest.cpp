/*
 * Looks up the last boss of the chapter that opens the daily challenge and expects the notices'
 * sprite file to contain the gate's hint with that boss's name.
 */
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
    engine::Json picture;
    for (const auto& chapter : engine::Json::parse(Read("../content/tables/chapterCfg.json")))
        if (chapter["chapterId"] == gate.chapter) picture = chapter["nodes"].back()["res"];
    std::string lastBoss;
    for (const auto& monster : engine::Json::parse(Read("../content/tables/monster.json")))
        if (monster["res"] == picture) lastBoss = monster["monsterName"];
    // The name stays empty when no monster shares the last node's picture, and the test then stops
    // before it asks for a hint.
    ASSERT_FALSE(lastBoss.empty());
    EXPECT_THAT(Read("../content/art/sprites/notices.json"), testing::HasSubstr(gate.Hint(lastBoss)));
}

}  // namespace
}  // namespace duskvale
