#include <gtest/gtest.h>

#include "tests/journeys/Arrive.h"

TEST(Ranks, ShowTheBoardsAndThePlayer) {
    Game game;
    Arrive(game);
    game.Tap("rankBtn");
    game.WaitFor("RankPanel");
    game.Wait(1);
    game.Picture("ranks");
    EXPECT_NE(game.Read("self").find("评分: "), std::string::npos);
    EXPECT_TRUE(game.Shows("电脑"));
    for (int page = 0; page < 6; ++page) {
        game.Swipe({0, -200}, {0, 350}, 0.2);
        game.Wait(1);
    }
    game.Picture("ranks-scrolled");
    game.Tap("无尽试炼");
    game.Wait(1);
    game.Picture("ranks-endless");
    EXPECT_TRUE(game.Shows("未上榜"));
    game.Tap("helpBtn");
    game.WaitFor("SoulHelpPanel");
    game.Wait(1);
    game.Picture("ranks-help");
}
