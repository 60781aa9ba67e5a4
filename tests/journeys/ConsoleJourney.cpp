#include <gtest/gtest.h>

#include <fstream>

#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "tests/journeys/Game.h"

TEST(Console, ShowsTheLogInTestBuilds) {
    Game game;
    EXPECT_FALSE(game.Shows("fps"));
    std::ofstream(game.engine().options().dataFolder + "/test.txt") << "";
    game.Restart();
    game.WaitFor("开始游戏");
    game.Tap("fps");
    engine::Log::Warning("a warning to be seen");
    game.Wait(0.2);
    game.Picture("console");
    EXPECT_NE(game.Read("console").find("a warning to be seen"), std::string::npos);
    game.Tap("clear");
    game.Wait(0.1);
    EXPECT_EQ(game.Read("console").find("a warning to be seen"), std::string::npos);
    game.Tap("fps");
    EXPECT_FALSE(game.Shows("console"));
}
