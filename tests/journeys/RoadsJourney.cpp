#include <gtest/gtest.h>

#include "tests/journeys/Arrive.h"

TEST(Roads, Look) {
    Game game;
    Arrive(game);
    game.Tap("征途");
    game.WaitFor("ChapterSelectWindow");
    game.Wait(1.5);
    game.Picture("roads-chapter");
    game.Tap("出发");
    game.WaitFor("roleSelect");
    game.Wait(1.5);
    game.Picture("roads-role");
    game.Tap("升级");
    game.Wait(1);
    game.Picture("roads-upgrade");
}
