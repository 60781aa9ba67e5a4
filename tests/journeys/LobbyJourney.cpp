#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/net/Http.h"
#include "game/framework/window/UIM.h"
#include "game/protocol/Requests.h"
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

// Each beside its cross, too.
TEST(Lobby, WindowsCloseByATapBesideThemAndByTheBackKey) {
    Game game;
    Arrive(game);
    for (const char* opener : {"playerBorder", "签到", "邮件", "任务", "排行", "hunhuoBtn"}) {
        for (const bool byKey : {false, true}) {
            game.Tap(opener);
            game.WaitUntil([] { return UIM::NowWindow()->cfg.name != "lobby"; }, std::string("the window of ") + opener);
            const std::string window = UIM::NowWindow()->cfg.name;
            game.Wait(1);
            byKey ? game.Back() : game.TapAt({0, -655});
            game.WaitUntilGone(window);
            game.Wait(0.3);
        }
    }
    game.Back();
    game.WaitFor("是否立即结束游戏？");
    game.Wait(0.5);
    game.Back();
    game.WaitUntilGone("Confirm");
}

TEST(Lobby, TheHeroLeadsToTheRoles) {
    Game game;
    Arrive(game);
    game.Tap("heroBtn");
    game.WaitFor("roleSelect");
    game.Wait(1);
    game.Picture("lobby-roles");
    EXPECT_FALSE(game.Shows("startGroup")) << "there is no run to start";
    game.Back();
    game.WaitFor("lobby");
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

// The clock that measures intervals stands still while a device sleeps, as it does here.
TEST(Lobby, AsksAnewOnANewDay) {
    Game game;
    Arrive(game);
    int ranks = 0, mails = 0;
    Game::onAnswer = [&](const std::string& url, const engine::HttpResponse&) {
        ranks += url.ends_with(duskvale::Requests::GetRankData::at.path);
        mails += url.ends_with(duskvale::Requests::GetMailList::at.path);
    };
    const auto lookAtRanks = [&] {
        game.Tap("排行");
        game.WaitFor("RankPanel");
        game.Wait(1);
        game.Back();
        game.WaitUntilGone("RankPanel");
        game.Wait(0.5);
    };
    lookAtRanks();
    lookAtRanks();
    game.Wait(11);
    EXPECT_EQ(ranks, 1);
    EXPECT_EQ(mails, 0);
    constexpr std::int64_t day = 24 * 3600 * 1000;
    engine::Clock::Hold(engine::Clock::UnixMs() + day);
    lookAtRanks();
    game.Wait(11);
    EXPECT_EQ(ranks, 2);
    EXPECT_EQ(mails, 1);
    Game::onAnswer = nullptr;
}
