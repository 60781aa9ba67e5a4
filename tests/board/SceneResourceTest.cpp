#include <gmock/gmock.h>

#include "engine/draw/Texture.h"
#include "game/board/SceneResource.h"
#include "game/data/config/ChapterCfg.h"
#include "tests/board/BoardStage.h"

namespace duskvale {
namespace {

// A run at every place of the game, with a deck.
std::vector<GameStartResult> AllRuns() {
    std::vector<GameStartResult> runs;
    const auto add = [&](GameMode mode, int chapter, int node, int difficulty = 0) {
        GameStartResult start = RunWorld::Start(1, node, mode);
        start.chapter = chapter;
        start.difficult = static_cast<LevelDifficultyMode>(difficulty);
        for (const int card : {11, 14, 45, 47, 63}) start.cardIds.push_back(card);
        runs.push_back(start);
    };
    for (const ChapterInfoCfg* chapter : ChapterCfgManager::AllChapter()) {
        for (const ChapterNodeVo& node : chapter->nodes)
            for (std::size_t difficulty = 0; difficulty < node.lvArray.size(); ++difficulty)
                add(GameMode::Level, chapter->chapterId, node.no, static_cast<int>(difficulty));
        for (const EndlessCfg& floor : chapter->endless) add(GameMode::EndLess, chapter->chapterId, floor.lvNo);
    }
    std::ifstream file("content/config.json");
    const engine::Json tables = engine::Json::parse(file);
    for (const engine::Json& trial : tables.at("challengeCfg")) add(GameMode::DailyChallenge, 0, trial.at("id"));
    for (const engine::Json& board : tables.at("cfgPvpMap")) add(GameMode::PvP, 0, board.at("id"));
    return runs;
}

TEST(SceneResource, EveryRunFitsOnOneTexture) {
    BoardStage stage;
    const std::vector<GameStartResult> runs = AllRuns();
    EXPECT_GT(runs.size(), 100u);
    for (const GameStartResult& start : runs) {
        GameLogic::StartNewGame(start);
        SceneMap::GameStart();
        const std::string run = std::to_string(static_cast<int>(start.gameMode)) + ": " +
                                std::to_string(start.chapter) + "-" + std::to_string(start.mapNo);
        EXPECT_THAT(stage.world.errors, testing::IsEmpty()) << run;
        EXPECT_EQ(SceneResource::GetSprite("cardbg_monster")->texture, SceneResource::GetGlyph('?')->texture) << run;
        SceneMap::Stop();
    }
}

TEST(SceneResource, ShowsWhatNobodyForesaw) {
    BoardStage stage;
    GameLogic::StartNewGame(RunWorld::Start(1));
    SceneMap::GameStart();
    // A boss of the last chapter, and a role that nobody plays.
    for (const char* name : {"betaQueen", "juese5"}) {
        const engine::SpritePtr sprite = SceneResource::GetSprite(name);
        ASSERT_TRUE(sprite) << name;
        EXPECT_NE(sprite->texture, SceneResource::GetGlyph('0')->texture) << name;
    }
    EXPECT_THAT(stage.world.errors, testing::IsEmpty());
    EXPECT_FALSE(SceneResource::GetSprite("no such picture"));
    EXPECT_THAT(stage.world.errors, testing::ElementsAre("MergeAtlas Sprite null no such picture"));
}

}  // namespace
}  // namespace duskvale
