/*
 * Opens the announcements from the title, first with the server stopped and then with it running.
 * Without the server a message and no pictures must appear; afterwards the three pictures must
 * load, so the failure may not stick.
 */
#include <gtest/gtest.h>

#include "tests/journeys/Game.h"

TEST(Announcement, ShowsThePicturesOfTheServer) {
    Game game;
    game.WaitFor("开始游戏");
    game.Wait(0.5);
    game.StopServer();
    game.Tap("公告");
    game.WaitFor("部分图片加载失败，请检查网络或重新打开公告。", 30);
    EXPECT_EQ(game.Count("announcementImageItem"), 0);
    game.WaitUntilGone("Tips");
    game.Tap("closeBtn");
    game.Wait(0.3);
    game.StartServer();
    // The panel is closed once by its button and once by the back key.
    for (const bool byKey : {false, true}) {
        game.Tap("公告");
        game.WaitUntil([&] { return game.Count("announcementImageItem") == 3; }, "three pictures", 30);
        game.Wait(0.3);
        EXPECT_FALSE(game.Shows("Tips"));
        game.Picture("announcements");
        byKey ? game.Back() : game.Tap("closeBtn");
        game.WaitUntilGone("AnnouncementPanel");
    }
}
