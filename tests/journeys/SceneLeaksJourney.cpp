#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/scene/Scene.h"
#include "game/app/RunPreview.h"
#include "tests/journeys/Game.h"
#include "tests/journeys/Memory.h"

TEST(SceneLeaks, LeavesNothingBehind) {
    Game game(750, 1334, Game::Part::RunPreview);
    engine::Object& root = game.engine().scene().root();
    std::int64_t held = 0;
    for (int round = 0; round < 100; ++round) {
        root.FindPath("runPreview")->Destroy();
        game.Wait(0.05);
        if (round == 10) held = Memory::Held();
        if (round > 10) {
            ASSERT_EQ(Memory::Held(), held) << "after " << round << " times";
        }
        duskvale::RunPreview::Open(root);
        game.Wait(0.3);
    }
}
