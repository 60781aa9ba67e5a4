#pragma once
#include "tests/journeys/Game.h"

// Sees what was won, and goes on.
inline void TakeRewards(Game& game, const char* picture = nullptr) {
    game.WaitFor("获得奖励");
    game.Wait(1);
    if (picture) game.Picture(picture);
    game.TapAt({0, -600});
    game.WaitUntilGone("获得奖励");
    game.Wait(0.5);
}

// All that there is for what one has collected, from its book.
inline void TakeRewardsOfCollecting(Game& game) {
    game.Tap("收集奖励");
    game.Wait(0.6);
    game.Tap("全部领取");
    TakeRewards(game);
    game.TapAt({0, -620});
    game.WaitUntilGone("SJRewardPanel");
}
