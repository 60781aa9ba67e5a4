#include <gtest/gtest.h>

#include "tests/journeys/RunPlayer.h"

using namespace duskvale;

TEST(Run, IsWonByDragging) {
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.Start();
    game.Wait(1.5);
    game.Picture("run");
    for (int turn = 0; player.Turn(); ++turn) {
        if (turn == 5) game.Picture("run-turn5");
        if (turn == 15) game.Picture("run-turn15");
    }
    game.Wait(3);
    game.Picture("run-end");
}
