#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/scene/Object.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/config/GuideVo.h"
#include "game/net/NetHost.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/AdRewardType.h"
#include "game/ui/guide/GuideManager.h"
#include "tests/journeys/Progress.h"
#include "tests/journeys/RunPlayer.h"

using namespace duskvale;

namespace {

constexpr const char* firstWord = "按住角色向右拖，走到怪物身上。它的数字，就是你要扣的血。";

// A newcomer on the board of the first lesson.
void Begin(Game& game) {
    game.WaitFor("开始游戏");
    game.Tap("开始游戏");
    ChooseName(game);
    game.WaitFor("handCardPanel");
    game.WaitFor(firstWord);
    game.Wait(0.8);
}

}  // namespace

TEST(Lesson, LeadsANewcomerToTheLobby) {
    Game game;
    Begin(game);
    game.Picture("lesson-move");
    RunPlayer player(game);
    using enum MoveDir;
    // The board takes no other way.
    player.Drag(Up);
    game.Wait(0.5);
    EXPECT_EQ(player.Run().stepCount, 0);
    // The lesson waits while a card is looked at.
    game.TapAt(player.PlaceOf({1, 2}));
    game.Wait(0.8);
    EXPECT_TRUE(game.Shows("cardBox"));
    EXPECT_FALSE(game.Shows(firstWord) || game.Shows("jiantou"));
    game.Picture("lesson-card");
    game.TapAt({0, -600});
    game.WaitFor(firstWord);
    const auto drag = [&](std::initializer_list<MoveDir> way) {
        for (const MoveDir dir : way) {
            ASSERT_TRUE(player.WaitForTurn());
            game.Wait(0.6);
            player.Drag(dir);
        }
    };
    const auto reach = [&](int level) {
        game.WaitUntil([&] { return player.Run().mapLevel == level && !Board().MoviePlaying(); }, "the next level");
        game.Wait(0.8);
        game.Picture("lesson-level" + std::to_string(level));
    };
    drag({Right, Right});
    reach(2);
    drag({Left, Left});
    reach(3);
    drag({Right, Right, Right, Right, Right});
    reach(4);
    // As often as it takes to get there: a blow is no step.
    const auto walk = [&](std::initializer_list<MoveDir> way) {
        for (const MoveDir dir : way)
            for (const Cell from = RoleCard::Me->Pos(); RoleCard::Me->Pos() == from;) {
                drag({dir});
                game.Wait(0.6);
            }
    };
    // Into a dead end: the level begins again.
    walk({Right, Right, Up});
    game.WaitUntil([&] { return RoleCard::Me->Pos() == Cell{1, 1}; }, "another try");
    game.Wait(1);
    game.Picture("lesson-again");
    walk({Right, Right, Down, Down, Left});
    reach(5);
    const std::size_t held = RoleCard::Me->handCards.size();
    ASSERT_GT(held, 0u);
    player.Drag(Left);
    game.Wait(0.5);
    EXPECT_EQ(RoleCard::Me->Pos(), (Cell{1, 3})) << "first the hand card";
    player.PlayHandCard(0);
    game.Wait(1);
    EXPECT_EQ(RoleCard::Me->handCards.size(), held - 1);
    game.Picture("lesson-hand");
    while (!game.Shows("GuidePanel")) TurnFlow::CanOperate() ? static_cast<void>(player.Turn()) : game.Wait(0.1);
    game.Wait(0.8);
    game.Picture("lesson-boss");
    player.WaitForTurn();
    game.Wait(0.8);
    game.Picture("lesson-level6");
    while (player.Turn()) continue;
    ASSERT_EQ(player.Run().gameStatus, GameStatus::Suc);
    game.WaitFor("点击屏幕继续");
    game.Wait(2.5);
    game.Picture("lesson-won");
    game.TapAt({0, -600});
    game.WaitFor("lobby");
    // From there it shows the way into the first real run.
    const auto follow = [&game](const std::string& word, const std::string& button) {
        game.WaitFor(word);
        game.Wait(0.8);
        game.Picture("lesson-" + button);
        game.Tap(button);
    };
    game.Wait(1);
    if (game.Shows("DayMainPanel")) game.Tap("closeBtn");
    follow("从这里踏上征途", "newGameBtn");
    follow("第一站就在眼前，进去吧", "enter");
    follow("准备好了就出发", "startBtn");
    game.WaitFor("步数走完就过关。只有走动才算一步：攻击和出牌都不算，怪物也不会动。");
    game.Wait(0.8);
    game.Picture("lesson-steps");
    EXPECT_TRUE(player.Turn());
    game.Restart();
    game.WaitFor("开始游戏");
    game.Tap("开始游戏");
    game.WaitFor("lobby");
}

TEST(Lesson, IsSkippedAtAnyMoment) {
    for (const int steps : {0, 1, 4, 7}) {
        Game game;
        Begin(game);
        RunPlayer player(game);
        using enum MoveDir;
        constexpr MoveDir way[] = {Right, Right, Left, Left, Right, Right, Right};
        for (int i = 0; i < steps; ++i) {
            ASSERT_TRUE(player.WaitForTurn());
            game.Wait(0.6);
            player.Drag(way[i]);
        }
        SkipLesson(game);
        // The board is as free as ever in the first real run.
        player.Start();
        EXPECT_TRUE(player.Turn());
        EXPECT_TRUE(player.Turn());
        game.Restart();
        game.WaitFor("开始游戏");
        game.Tap("开始游戏");
        game.WaitFor("lobby");
    }
}

TEST(Lesson, AHandShowsHowTheFirstHandCardIsPlayed) {
    Game game;
    game.WaitFor("开始游戏");
    Arrive(game, Missing(GuideManager::HandCards));
    RunPlayer player(game);
    player.StartAgain(1);
    EXPECT_FALSE(game.Shows("operationGuide"));
    player.TakeCards({7});
    game.WaitFor("operationGuide");
    game.Wait(1);
    game.Picture("lesson-hand-card");
    player.PlayHandCard(0);
    game.WaitUntil([] { return GuideManager::IsComplete(GuideManager::HandCards); }, "the end of the lesson");
    EXPECT_FALSE(game.Shows("operationGuide"));
}

// The gift came while the window closed from which it was taken.
TEST(Lesson, OfTheLobbyWaitsUntilAGiftIsSeen) {
    Game game;
    game.WaitFor("开始游戏");
    Arrive(game, Missing("startLevel2"));
    WinNodes(game, 1, 1);
    game.Tap("签到");
    game.WaitFor("DayPanel");
    game.Wait(1);
    game.Tap("closeBtn");
    RewardItemVo diamonds;
    diamonds.type = RewardType::Currency;
    diamonds.id = GoodsManager::Diamond;
    diamonds.num = 30;
    NetHost::Now().ShowReward({diamonds});
    game.WaitFor("获得奖励");
    game.Wait(2);
    EXPECT_FALSE(game.Shows("GuidePanel"));
    game.TapAt({0, -600});
    game.WaitFor("GuidePanel");
}

// What an advertisement has earned comes late: with the next login, before the lobby opens, or while the game waits.
TEST(Lesson, OfTheLobbyWaitsUntilALateRewardIsSeen) {
    for (const bool isAtLogin : {true, false}) {
        SCOPED_TRACE(isAtLogin ? "at the login" : "in the lobby");
        Game game;
        game.WaitFor("开始游戏");
        Arrive(game, Missing("startLevel2"));
        WinNodes(game, 1, 1);
        const auto claim = [] { SendEventLogic::AdReward("watched", static_cast<int>(AdRewardType::ZuanShi)); };
        if (isAtLogin) {
            game.StopServer();
            claim();
            game.Wait(1);
            game.Restart([&game] { game.StartServer(); });
            game.WaitFor("开始游戏");
            game.Tap("开始游戏");
            game.WaitFor("lobby");
        } else {
            game.Tap("任务");
            game.WaitFor("TaskPanel");
            game.Wait(1);
            game.Back();
            Game::lateness = [](const std::string& url) {
                return url.find("ad/reward") == std::string::npos ? 0 : 2000;
            };
            claim();
        }
        game.WaitFor("获得奖励");
        Game::lateness = nullptr;
        game.Wait(2);
        EXPECT_FALSE(game.Shows("GuidePanel"));
        game.TapAt({0, -600});
        game.WaitFor("GuidePanel");
    }
}

// Then the window opens at once, and closes all others before the lesson hears of the tap.
TEST(Lesson, IsOverOnceItIsFollowedAlsoIntoAWindowThatWasOpenBefore) {
    Game game;
    game.WaitFor("开始游戏");
    Arrive(game, Missing("startLevel2"));
    const auto lookAtDecks = [&game] {
        game.Tap("upgradeBtn");
        game.WaitFor("CardGroupWindow");
        game.Wait(1);
        game.Back();
        game.WaitFor("lobby");
        game.Wait(2);
    };
    lookAtDecks();
    WinNodes(game, 1, 1);
    game.Tap("任务");
    game.WaitFor("TaskPanel");
    game.Wait(1);
    game.Back();
    game.WaitFor("GuidePanel");
    game.Wait(1);
    lookAtDecks();
    EXPECT_FALSE(game.Shows("GuidePanel"));
}

// Both wait for the lobby. The second must not begin while the first opens its window.
TEST(Lesson, OfSummoningWaitsUntilTheFirstGiftIsSeen) {
    Game game;
    game.WaitFor("开始游戏");
    Arrive(game, Missing("loginRewardGuide") | Missing("choukaGuide"));
    game.WaitFor("每天来一次，领走当天的礼物");
    game.Wait(1);
    game.Tap("第1天");
    game.WaitFor("获得奖励");
    game.Wait(2);
    EXPECT_FALSE(game.Shows("GuidePanel"));
    game.TapAt({0, -600});
    game.WaitUntilGone("获得奖励");
    game.Wait(2);
    EXPECT_FALSE(game.Shows("GuidePanel")) << "the window of gifts is still open";
    game.Back();
    game.WaitFor("召唤之门开了，试试手气");
}

TEST(Lesson, ItsWordsStayOnASmallScreen) {
    Game game(640, 960);
    game.WaitFor("开始游戏");
    Arrive(game, Missing("startLevel2"));
    WinNodes(game, 1, 1);
    game.Tap("任务");
    game.WaitFor("TaskPanel");
    game.Wait(1);
    game.Back();
    game.WaitFor("新卡牌到手了，来看看卡组");
    game.Wait(1);
    game.Picture("lesson-small-screen");
    const engine::Object& words = game.Find("words");
    EXPECT_LE(words.worldPosition().y + words.size().y / 2, game.engine().canvas().y / 2);
}
