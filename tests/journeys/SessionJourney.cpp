#include <gtest/gtest.h>

#include <filesystem>

#include "game/data/goods/HunHuoManager.h"
#include "game/data/ids/AchieveIds.h"
#include "game/data/stores/AchieveData.h"
#include "game/data/stores/CardSetData.h"
#include "game/data/stores/ChapterData.h"
#include "game/data/stores/UserLocalData.h"
#include "game/framework/base/Global.h"
#include "game/net/LoginFlow.h"
#include "game/net/Outbox.h"
#include "game/net/StatisticsData.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "tests/journeys/OtherDevice.h"
#include "tests/journeys/RunPlayer.h"

using namespace duskvale;

namespace {

void AskToLeave(Game& game) {
    game.Tap("backBtn");
    game.WaitFor("确定");
    game.Wait(0.5);
}

void WinRewards(Game& game, RunPlayer& player) {
    while (player.Turn()) continue;
    game.WaitFor("点击屏幕继续");
    game.Wait(0.5);
    game.TapAt({0, -600});
    game.WaitFor("获得奖励");
}

// Moments of a run that has just begun, at which something is under way.
const struct {
    const char* name;
    void (*reach)(Game&, RunPlayer&);
} moments[] = {
    {"while a hand card works",
     [](Game& game, RunPlayer& player) {
         player.TakeCards({17, 42});
         RoleCard::Me->nowHp = 10;
         player.PlayHandCard(0);
         game.Wait(0.1);
     }},
    {"with the finger on a card's description",
     [](Game& game, RunPlayer& player) {
         player.TakeCards({17});
         game.engine().input().Post({engine::Input::Kind::Down, game.ToScreen(player.HandPlace(0))});
         game.WaitFor("describeBox");
     }},
    {"in the store",
     [](Game& game, RunPlayer&) {
         RoleCard::Me->AddCoins(45);
         RunScreen::Now().OpenStore(1);
         game.Wait(1);
         game.Tap("20");
     }},
    {"at the question whether to leave", [](Game& game, RunPlayer&) { AskToLeave(game); }},
    {"while the result is on its way",
     [](Game& game, RunPlayer&) {
         AskToLeave(game);
         game.Tap("确定");
     }},
    {"while the run's window closes",
     [](Game& game, RunPlayer&) {
         UIM::Switch<LobbyWindow>(WindowCloseMovie::Left, WindowOpenMovie::Scale);
         game.Wait(0.1);
     }},
    {"while the next node opens",
     [](Game& game, RunPlayer& player) {
         // The way out leads past the node while it is still locked.
         AskToLeave(game);
         game.Tap("确定");
         game.WaitUntilGone("handCardPanel");
         player.Start();
         WinRewards(game, player);
         game.Wait(1);
         game.Tap("okBtn");
         game.WaitFor("解锁新卡牌");
         game.Wait(1);
         game.TapAt({0, -600});
         game.WaitUntilGone("handCardPanel");
     }},
    {"at the rewards", WinRewards},
};

// What one player could leave to the next.
std::string Belongings() {
    engine::Json all;
    all["goods"] = engine::ToJson(*UserGoodsData::Instance);
    all["cards"] = engine::ToJson(*UserCardsData::Instance);
    all["decks"] = engine::ToJson(*CardSetData::Instance);
    all["achievements"] = engine::ToJson(*AchieveData::Instance);
    all["chapters"] = engine::ToJson(*ChapterData::Instance);
    all["device"] = engine::ToJson(*UserLocalData::Instance);
    all["counters"] = StatisticsData::nowData;
    all["stamina"] = HunHuoManager::count;
    all["run"] = BaseMapData::Instance != nullptr;
    return all.dump();
}

}  // namespace

TEST(Session, LeavesNothingToTheNextPlayerAtAnyMoment) {
    Game game;
    Arrive(game);
    const std::string fresh = Belongings();
    for (const auto& moment : moments) {
        SCOPED_TRACE(moment.name);
        RunPlayer player(game);
        player.Start();
        moment.reach(game, player);
        UserLocalData::AddCrystalFormulaGains(3);
        EXPECT_NE(Belongings(), fresh);
        for (const char* file : {"account.json", "account.bak"})  // who comes next is new
            std::filesystem::remove(Global::savePath + file);
        LoginFlow::Logout();
        game.WaitFor("开始游戏");
        game.engine().input().Post({engine::Input::Kind::Up, {}});  // the finger may still be down
        game.Wait(2);                                               // for whatever was to come later
        Arrive(game);
        EXPECT_EQ(Belongings(), fresh);
    }
}

TEST(Session, EndsWithTheProgramAtAnyMoment) {
    Game game;
    Arrive(game);
    for (const auto& moment : moments) {
        SCOPED_TRACE(moment.name);
        RunPlayer player(game);
        player.Start();
        moment.reach(game, player);
        const std::string onlyHere = engine::ToJson(*UserLocalData::Instance).dump();
        game.Restart();
        game.WaitFor("开始游戏");
        game.Tap("开始游戏");
        game.WaitFor("lobby");
        game.Wait(0.5);
        EXPECT_EQ(engine::ToJson(*UserLocalData::Instance).dump(), onlyHere);
    }
}

TEST(Session, ARunOutlivesItsLogin) {
    const struct {
        const char* name;
        void (*end)(Game&, RunPlayer&);
        bool isWon;
    } ends[] = {{"won",
                 [](Game& game, RunPlayer& player) {
                     while (player.Turn()) continue;
                     game.WaitFor("点击屏幕继续");
                     game.Wait(0.5);
                     game.Picture("session-won");
                     game.TapAt({0, -600});
                 },
                 true},
                {"lost after a revival",
                 [](Game& game, RunPlayer& player) {
                     player.Die();
                     game.Wait(1);
                     game.Tap("reviveBtn");
                     game.WaitFor("奖励已获得，请关闭");
                     game.Tap("closeAdBtn");
                     EXPECT_TRUE(player.WaitForTurn());
                     player.Die();
                     game.Wait(1);
                     game.Tap("结束冒险");
                 },
                 false},
                {"given up",
                 [](Game& game, RunPlayer&) {
                     AskToLeave(game);
                     game.Tap("确定");
                 },
                 false}};
    Game game;
    game.Expect("用户没有登录");
    Arrive(game);
    for (const bool isByPhone : {false, true}) {
        for (const auto& end : ends) {
            SCOPED_TRACE(std::string(end.name) + (isByPhone ? " by phone" : ""));
            RunPlayer player(game);
            player.Start();
            const std::string told = isByPhone ? "登录已失效，本局结果会保存" : "账号已在其他地方登录，本局结果会保存";
            if (isByPhone) {
                // Such a login can't be renewed without a code.
                GlobalData::Instance->isByPhone = true;
                Game::onAnswer = [](const std::string&, engine::HttpResponse& answer) { answer.status = 401; };
            } else {
                LoginElsewhere(game);
            }
            player.WaitForTurn();
            RunScreen::Now().OpenStore(1);
            game.Wait(1);
            game.Tap("换一批");
            game.WaitFor(told);
            game.WaitFor("登录已失效，不能换货");
            game.Picture("session-ended");
            game.WaitUntilGone("Tips");
            SendEventLogic::AchieveComplete(AchieveIds::StoneTablet);
            game.Tap("closeButton");
            game.Wait(1);
            Game::onAnswer = nullptr;
            end.end(game, player);
            game.WaitFor("开始游戏");
            game.Wait(1);
            game.Picture("session-title");
            game.Tap("开始游戏");
            if (isByPhone) {
                // The account is this device's own in truth.
                game.WaitFor("确定");
                game.Wait(0.5);
                game.Tap("确定");
            }
            game.WaitFor("lobby");
            if (end.isWon) game.WaitFor("上次冒险的奖励已到账");
            EXPECT_EQ(ChapterData::Instance->GetUserChapter(1)->unlockNodeNo, 2);
            EXPECT_TRUE(AchieveData::AchieveStat(AchieveIds::StoneTablet));
            game.WaitUntil([] { return engine::ToJson(*Outbox::Instance)["requests"].empty(); }, "the last report");
            game.WaitUntilGone("Tips");
        }
    }
}
