#include <gtest/gtest.h>

#include "game/framework/save/PlayerPrefsTools.h"
#include "game/framework/window/UIM.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "tests/journeys/Memory.h"
#include "tests/journeys/RunPlayer.h"

TEST(SceneLeaks, LeavesNothingBehind) {
    Game game;
    Arrive(game);
    RunPlayer player(game);
    std::int64_t held = 0;
    for (int round = 0; round < 40; ++round) {
        player.StartAgain(5);
        player.TakeCards({17});
        game.engine().Frame(0);  // waits for the pictures that are still being read
        duskvale::UIM::Switch<duskvale::LobbyWindow>();
        game.Wait(0.5);
        duskvale::PlayerPrefsTools::TrySaveAll();  // a save on its way to the device holds its text
        if (round == 10) held = Memory::Held();
        if (round > 10) {
            ASSERT_EQ(Memory::Held(), held) << "after " << round << " times";
        }
    }
}
