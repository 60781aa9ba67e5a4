#include <gtest/gtest.h>

#include "engine/scene/Object.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/goods/HunHuoManager.h"
#include "game/data/stores/UserMonsterData.h"
#include "game/data/stores/UserRoleData.h"
#include "game/net/NetEventManager.h"
#include "game/net/Outbox.h"
#include "game/protocol/Codes.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/RunScreen.h"
#include "tests/journeys/RunPlayer.h"

using namespace duskvale;

namespace {

int Unanswered() {
    return static_cast<int>(engine::ToJson(*Outbox::Instance)["requests"].size());
}

}  // namespace

TEST(Run, IsWonByDraggingAndBringsItsRewards) {
    Game game;
    Arrive(game);
    const auto experience = [] {
        return UserGoodsData::GetGoodsNum(GoodsManager::RoleExp()) + UserRoleData::GetUserRoleData(1)->exp;
    };
    const int before = experience();
    RunPlayer player(game);
    player.Start();
    while (player.Turn()) continue;
    ASSERT_EQ(player.Run().gameStatus, GameStatus::Suc);
    const int gained = player.Run().exp;
    const auto met = player.Run().unlockMonsterIds;
    game.WaitFor("点击屏幕继续");
    game.Wait(0.5);
    game.Picture("run-won");
    game.TapAt({0, -600});
    game.WaitFor("获得奖励");
    game.Wait(1);
    game.Picture("run-rewards");
    game.Tap("moreBtn");
    game.WaitFor("奖励已获得，请关闭");
    const int cards = UserGoodsData::GetGoodsNum(GoodsManager::YiJieKa());
    game.Tap("closeAdBtn");
    game.WaitUntilGone("moreBtn");
    game.Wait(1);
    game.Picture("run-more-rewards");
    EXPECT_GT(UserGoodsData::GetGoodsNum(GoodsManager::YiJieKa()), cards);
    game.Tap("okBtn");
    game.WaitFor("解锁新卡牌");
    game.Wait(1);
    game.Picture("run-unlocked");
    game.TapAt({0, -600});
    game.WaitUntilGone("handCardPanel");
    game.Wait(1);
    game.Picture("run-left");
    EXPECT_EQ(experience(), before + gained);
    for (const int monster : met) EXPECT_TRUE(UserMonsterData::CheckUnlock(monster)) << monster;
    EXPECT_EQ(Unanswered(), 0);
}

TEST(Run, IsLostAndGivenUp) {
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.Start();
    player.Die();
    game.Wait(1.5);
    game.Picture("run-lost");
    game.Tap("结束冒险");
    game.WaitUntilGone("handCardPanel");
    player.Start();
}

TEST(Run, GoesOnAfterARevival) {
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.Start();
    player.Die();
    // Meant for the board, where the button only begins to be seen.
    game.Tap("restartBtn");
    game.Wait(1);
    // Behind something that the game asks for by itself.
    Game::lateness = [](const std::string& url) { return url.ends_with("hunhuo") ? 9000 : 0; };
    SendEventLogic::Ask(Requests::GetHunHuo{});
    game.Tap("reviveBtn");
    game.WaitFor("奖励已获得，请关闭");
    game.Tap("closeAdBtn");
    game.Wait(1);
    game.Picture("run-revival-awaited");
    EXPECT_TRUE(game.Shows("请稍后..."));
    game.WaitUntilGone("restartBtn");
    Game::lateness = nullptr;
    EXPECT_TRUE(player.WaitForTurn());
    EXPECT_EQ(RoleCard::Me->nowHp, RoleCard::Me->MaxHp());
    EXPECT_TRUE(player.Turn());
    player.Die();
    game.Wait(1);
    EXPECT_FALSE(game.Shows("reviveBtn")) << "once a run";
}

TEST(Run, TheStoreGivesACardForAnAdvertisement) {
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.Start();
    player.WaitForTurn();
    RunScreen::Now().OpenStore(0);
    game.WaitFor("请选择您需要购买的卡片");
    game.Wait(1);
    game.Picture("run-store-advertisement");
    const std::size_t held = RoleCard::Me->handCards.size();
    game.TapAt(game.Find("slot3").FindPath("buyBtn")->worldPosition());
    game.WaitFor("奖励已获得，请关闭");
    game.Tap("closeAdBtn");
    game.WaitUntil([&] { return RoleCard::Me->handCards.size() == held + 1; }, "the card");
    EXPECT_FALSE(game.Shows("slot3"));
}

TEST(Run, IsLeftByTheDoor) {
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.Start();
    player.Turn();
    game.Back();
    game.WaitFor("是否立即结束游戏？\n本次冒险不会保留。");
    game.Wait(0.5);
    game.Picture("run-quit");
    game.Tap("取消");
    game.Wait(0.5);
    game.Tap("backBtn");
    game.WaitFor("取消");
    game.Wait(0.5);
    game.Tap("取消");
    game.Wait(0.5);
    EXPECT_TRUE(player.Turn());
    player.WaitForTurn();
    game.Tap("backBtn");
    game.WaitFor("确定");
    game.Wait(0.5);
    game.Tap("确定");
    game.WaitUntilGone("handCardPanel");
    player.Start();
    EXPECT_EQ(player.Run().stepCount, 0);
}

TEST(Run, HandCardsArePlayedOrGoBack) {
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.StartAgain(5, 2);
    player.TakeCards({17, 42, 4});
    RoleCard::Me->nowHp = 10;
    const auto& hand = RoleCard::Me->handCards;
    // Not high enough: it comes back to its place.
    const engine::Vec2 place = player.HandPlace(0);
    game.Swipe(place, place + engine::Vec2{0, 120}, 0.3);
    game.Wait(0.7);
    EXPECT_EQ(hand.size(), 3u);
    EXPECT_LT((player.HandPlace(0) - place).Length(), 1);
    // Held, it tells about itself.
    game.Hold("hcText", 0.1);
    game.engine().input().Post({engine::Input::Kind::Down, game.ToScreen(place)});
    game.Wait(0.6);
    EXPECT_TRUE(game.Shows("describeBox"));
    game.Picture("run-hand-raised");
    game.engine().input().Post({engine::Input::Kind::Up, game.ToScreen(place)});
    game.Wait(0.7);
    player.PlayHandCard(0);
    game.Wait(0.3);
    game.Picture("run-hand-played");
    player.WaitForTurn();
    EXPECT_EQ(hand.size(), 2u);
    EXPECT_GT(RoleCard::Me->nowHp, 10);
    EXPECT_EQ(game.Read("hcText"), "2/5");
    // One that waits for the board, and is gone before its turn comes.
    auto busy = Board().HoldMovie();
    player.PlayHandCard(1);
    BaseMapData::Instance->RemoveHandCard(RoleCard::Me, hand[1]);
    game.Wait(1.2);
    busy.Release();
    player.WaitForTurn();
    EXPECT_EQ(hand.size(), 1u);
    player.PlayHandCard(0);
    player.WaitForTurn();
    EXPECT_EQ(hand.size(), 0u);
}

TEST(Run, TooManyCardsAreLeftBehindAtTheNextLevel) {
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.StartAgain(5, 2, 400);
    player.TakeCards({17, 42, 37, 7, 4});
    RoleCard::Me->maxHandCards = 3;
    const NormalCardPtr kept = RoleCard::Me->handCards[1];
    while (!game.Shows("选择手牌")) {
        ASSERT_TRUE(player.WaitForTurn());
        const RolePtr me = RoleCard::Me;
        for (MoveDir dir : {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left})
            if (player.Run().CheckMove(*me, dir)) {
                player.Drag(dir);
                break;
            }
        game.WaitUntil([&] { return player.LeaveStore() || TurnFlow::CanOperate() || game.Shows("选择手牌"); },
                       "the next turn");
    }
    game.Wait(1);
    game.Picture("run-discard");
    game.Tap(kept->GetName());
    game.Wait(0.6);
    EXPECT_EQ(game.Read("numText"), "1/3");
    player.WaitForTurn();
    EXPECT_EQ(player.Run().mapLevel, 2);
    EXPECT_EQ(RoleCard::Me->handCards.size(), 3u);
    EXPECT_EQ(RoleCard::Me->handCards[0], kept);
}

TEST(Run, OneThatTheEndOfTheGameBreaksOffIsPaidBack) {
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.Start();
    game.Restart();
    game.WaitFor("开始游戏");
    game.Tap("开始游戏");
    game.WaitFor("上次的冒险中断了，已返还5点魂火");
    game.Wait(1);
    game.Picture("run-broken-off");
    EXPECT_EQ(HunHuoManager::count, HunHuoManager::max);
}

TEST(Run, ResultIsKeptWhileTheServerIsGone) {
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.Start();
    game.StopServer();
    while (player.Turn()) continue;
    game.WaitFor("点击屏幕继续");
    game.TapAt({0, -600});
    game.WaitFor("确定", 20);
    game.Wait(0.5);
    game.Picture("run-offline");
    game.Tap("取消");
    game.WaitUntilGone("handCardPanel");
    EXPECT_GT(Unanswered(), 0);
    game.Restart();
    game.StartServer();
    game.WaitFor("开始游戏", 30);
    game.Tap("开始游戏");
    game.WaitFor("lobby");
    EXPECT_FALSE(game.Shows("上次的冒险中断了，已返还5点魂火"));
    game.WaitFor("上次冒险的奖励已到账");
    game.WaitUntil([] { return Unanswered() == 0; }, "the result to arrive");
    // It is the run of another day: nobody waits for its rewards any more.
    game.Wait(1);
    game.Picture("run-settled-later");
    EXPECT_TRUE(game.Shows("lobby"));
    EXPECT_GT(UserCardsData::GetUserCardLv(20), 0) << "the node's new card";
}

TEST(Run, StoreSellsCardsAndLetsTheRunGoOn) {
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.StartAgain(5, 2);
    RoleCard::Me->AddCoins(45);
    bool isClosed = false;
    RunScreen::Now().OpenStore(1).End([&isClosed] { isClosed = true; });
    game.Wait(1);
    game.Picture("run-store");
    game.Tap("20");
    game.Wait(0.8);
    EXPECT_EQ(game.Read("coinBox"), "25");
    EXPECT_EQ(RoleCard::Me->handCards.size(), 1u);
    const auto cards = [&game] { return std::stoi(game.Read("yjkBox")); };
    for (const int price : {1, 2}) {
        EXPECT_EQ(game.Read("refreshCost"), "*" + std::to_string(price));
        const int before = cards();
        game.Tap("换一批");
        game.WaitUntil([&] { return cards() != before; }, "the price to be paid");
        EXPECT_EQ(cards(), before - price);
        game.Wait(0.8);
    }
    game.Tap("20");
    game.Wait(0.8);
    game.Tap("20");  // too dear now
    game.TapAt(game.Find("slot3").FindPath("buyBtn")->worldPosition());
    game.WaitFor("奖励已获得，请关闭");
    game.Tap("closeAdBtn");
    game.WaitUntil([] { return RoleCard::Me->handCards.size() == 3; }, "what the advertisement has paid");
    game.Wait(0.8);
    EXPECT_EQ(game.Read("coinBox"), "5");
    EXPECT_FALSE(isClosed);
    game.Tap("closeButton");
    EXPECT_TRUE(isClosed);
    EXPECT_TRUE(player.Turn());
}
