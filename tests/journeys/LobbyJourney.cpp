#include <gtest/gtest.h>

#include "game/framework/window/UIM.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "tests/journeys/Arrive.h"

using duskvale::UIM;

TEST(Lobby, EveryButtonAnswers) {
    Game game;
    Arrive(game);
    for (const char* button : {"征途", "无尽", "对战", "每日试炼", "召唤", "任务", "签到", "邮件", "排行", "成就",
                               "卡组", "图鉴", "记忆", "怪物之魂", "商城", "settingBtn", "zuanshiBtn", "hunhuoBtn"}) {
        game.WaitUntilGone("Tips");
        game.Tap(button);
        game.WaitUntil([&] { return game.Shows("Tips") || UIM::NowWindow()->cfg.name != "lobby"; },
                       std::string("an answer to ") + button, 5);
        if (UIM::NowWindow()->cfg.name == "lobby") continue;
        game.Wait(1.5);
        game.Picture(std::string("lobby-opens-") + UIM::NowWindow()->cfg.name);
        UIM::Switch<duskvale::LobbyWindow>();
        game.Wait(0.3);
    }
}

TEST(Lobby, FoldsItsServices) {
    Game game;
    Arrive(game);
    game.Tap("foldButton");
    game.Wait(0.6);
    game.Picture("lobby-folded");
    game.Tap("任务");
    game.WaitFor("TaskPanel");
    game.Tap("closeBtn");
    game.WaitUntilGone("TaskPanel");
    game.Tap("foldButton");
    game.Wait(0.6);
    game.Tap("成就");
}
