#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/draw/Renderer.h"
#include "tests/journeys/Game.h"
#include "tests/journeys/Memory.h"

TEST(RunScreen, IsWholeOnEveryScreen) {
    const struct {
        const char* name;
        int width, height;
    } screens[] = {{"run", 750, 1334}, {"run-1080", 1080, 1920}, {"run-4to3", 750, 1000}, {"run-21to9", 750, 1750}};
    for (const auto& screen : screens) {
        Game game(screen.width, screen.height, Game::Part::RunPreview);
        game.Wait(3);
        EXPECT_EQ(game.Count("SceneCardView"), 21);
        EXPECT_TRUE(game.Shows("34 / 50"));
        game.Picture(screen.name);
    }
}

TEST(RunScreen, CardsAreStruckBurnAwayAndComeBack) {
    Game game(750, 1334, Game::Part::RunPreview);
    game.Wait(2);
    game.Tap("5");  // the slime's strength
    game.Wait(0.1);
    game.Picture("run-strike");
    EXPECT_EQ(game.Read("stepText"), "17");
    game.WaitFor("1");
    game.Tap("1");
    game.Wait(0.45);
    game.Picture("run-burn");
    game.Wait(2);
    EXPECT_EQ(game.Count("SceneCardView"), 21);
}

TEST(RunScreen, CardsOfTheHandArePlayedOntoTheBoard) {
    Game game(750, 1334, Game::Part::RunPreview);
    game.Wait(2);
    game.Swipe({0, -480}, {320, -480});  // beside the board: it goes back
    game.Wait(1);
    EXPECT_EQ(game.Count("SceneCardView"), 21);
    game.Swipe({0, -480}, {-80, 100});
    game.Wait(0.4);
    game.Picture("run-play");
    EXPECT_EQ(game.Count("SceneCardView"), 22);  // it burns while the next one comes
    game.Wait(2);
    EXPECT_EQ(game.Count("SceneCardView"), 21);
}

TEST(RunScreen, IsLight) {
    Game game(750, 1334, Game::Part::RunPreview);
    game.Wait(12);  // until every particle system has been full once
    engine::Engine& engine = game.engine();
    for (int i = 0; i < 30; ++i) engine.Frame(1 / 60.0);  // the first pictures also prepare the shaders
    EXPECT_LE(engine.renderer()->lastFrame.drawCalls, 40);
    const auto before = Memory::Taken();
    for (int i = 0; i < 60; ++i) engine.Frame(1 / 60.0);
    EXPECT_EQ(Memory::Taken() - before, 0) << "allocations in 60 steady frames";
}
