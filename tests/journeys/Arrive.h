#pragma once
#include "tests/journeys/Game.h"

// A newcomer's way to the lobby, through the story and the choice of a name.
inline void BeginStory(Game& game) {
    game.WaitFor("storyStart");
    for (int i = 0; i < 8 && !game.Shows("nameSelectPanel"); ++i) {
        game.TapAt({0, 0});
        game.Wait(0.5);
    }
    game.WaitFor("nameSelectPanel");
    game.Wait(0.5);
    game.Tap("item1");
    game.Tap("item5");
    game.Wait(0.5);
    game.Tap("就叫这个");
    game.WaitFor("lobby");
    game.Wait(0.5);
}

// The same, from the title.
inline void Arrive(Game& game) {
    game.WaitFor("开始游戏");
    game.Tap("开始游戏");
    BeginStory(game);
}
