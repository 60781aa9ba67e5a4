#include <gtest/gtest.h>

#include <algorithm>

#include "engine/net/Http.h"
#include "engine/scene/Object.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/ui/summon/ChouKaManager.h"
#include "game/ui/summon/ChouKaRewardItem.h"
#include "tests/journeys/Arrive.h"
#include "tests/journeys/ChangedRules.h"
#include "tests/journeys/Rewards.h"

using namespace duskvale;

namespace {

constexpr int tickets = 79, diamonds = 15;

int Owned(int goods) {
    return UserGoodsData::GetGoodsNum(goods);
}

bool HasBestPrize() {
    const int best = ChouKaManager::GetBiChu().second;
    return std::ranges::any_of(ChouKaManager::resultList,
                               [&](const GameGoods& prize) { return prize.Level() == best; });
}

void ArriveAtPortal(Game& game) {
    Arrive(game);
    game.Tap("召唤");
    game.WaitFor("ChouKaPanel");
    game.Wait(1);
}

void Leave(Game& game, const std::string& window) {
    game.TapAt({0, -600});
    game.WaitUntilGone(window);
    game.Wait(0.3);
}

// Five cards as fast as a finger can have them.
void HurryFive(Game& game) {
    game.Tap("fiveBtn");
    game.Wait(0.3);
    game.TapAt({0, 0});
    game.WaitFor("ChouKaRewardPanel");
    game.Wait(0.1);
    game.TapAt({0, 0});
    game.WaitFor("点击屏幕继续", 0.2);
    game.Wait(0.3);
}

// By a finger that taps on until it sees the goods, and again to leave them.
void BuyFive(Game& game) {
    constexpr int price = 270;
    const int before = Owned(diamonds);
    game.Tap("addZhaohuan");
    game.WaitFor("ChouKaBuy");
    game.Wait(0.5);
    const engine::Vec2 button = game.Find("buyFiveBtn").worldPosition();
    for (int taps = 0; taps < 5; ++taps) game.TapAt(button);
    game.Wait(0.5);
    EXPECT_TRUE(game.Shows("获得奖励"));
    for (int taps = 0; taps < 4; ++taps) game.TapAt(button);
    game.WaitUntilGone("获得奖励");
    game.Wait(0.5);
    EXPECT_EQ(Owned(diamonds), before - price) << "bought once";
    Leave(game, "ChouKaBuy");
}

void TakeDiamonds(Game& game, const std::string& price) {
    game.WaitFor(price);
    game.Wait(0.5);
    game.Tap(price);
    game.WaitFor("Confirm");
    game.Wait(0.5);
    game.Tap("确定");
    TakeRewards(game);
}

}  // namespace

TEST(Summon, FreeWithTicketsAndInAHurry) {
    Game game;
    Arrive(game);
    EXPECT_TRUE(game.Shows("免费1次"));
    game.Picture("summon-lobby");
    game.Tap("召唤");
    game.WaitFor("ChouKaPanel");
    game.Wait(1);
    game.Picture("summon");
    game.Tap("helpBtn");
    game.WaitFor("ChouKaHelp");
    game.Wait(0.6);
    for (const char* text : {"60%", "30%", "6%", "3%", "1%", "*每30抽必出"}) EXPECT_TRUE(game.Shows(text)) << text;
    game.Picture("summon-odds");
    Leave(game, "ChouKaHelp");

    game.Tap("oneBtn");
    game.Wait(0.7);
    game.Picture("summon-portal");
    game.Wait(0.7);
    game.Picture("summon-portal-out");
    game.WaitFor("点击屏幕继续");
    game.Wait(0.5);
    game.Picture("summon-one");
    Leave(game, "ChouKaRewardPanel");
    EXPECT_EQ(Owned(tickets), 5) << "the first is free";
    // The best prize may come at once, and then the count begins anew.
    const int left = 30 - ChouKaManager::userLotteryVo->drawCount;
    EXPECT_TRUE(game.Shows("再抽 " + std::to_string(left) + " 次必出"));

    game.Tap("fiveBtn");
    game.WaitFor("ChouKaRewardPanel");
    game.Wait(0.7);
    game.Picture("summon-five-coming");
    game.WaitFor("点击屏幕继续");
    game.Wait(0.5);
    game.Picture("summon-five");
    Leave(game, "ChouKaRewardPanel");
    EXPECT_EQ(Owned(tickets), 0);

    game.Tap("oneBtn");
    game.WaitFor("ChouKaBuy");
    game.Wait(0.6);
    game.Picture("summon-buy");
    game.Tap("buyFiveBtn");
    game.WaitFor("PurchaseWindow");
    game.Wait(0.6);
    game.Picture("summon-diamonds");
}

TEST(Summon, KeepsItsPromise) {
    Game game;
    ArriveAtPortal(game);
    game.Tap("addDiamond");
    TakeDiamonds(game, "¥ 98");
    TakeDiamonds(game, "¥ 30");
    game.Tap("btnClose");
    game.WaitUntilGone("PurchaseWindow");
    game.Wait(0.3);

    for (int draws = 5;; draws += 5) {
        if (Owned(tickets) < 5) BuyFive(game);
        HurryFive(game);
        const bool isKept = HasBestPrize();
        if (isKept) game.Picture("summon-rare");
        Leave(game, "ChouKaRewardPanel");
        if (isKept) break;
        ASSERT_LT(draws, ChouKaManager::maxCount);
    }

    // Without a server nothing is paid, and the buttons come back.
    game.StopServer();
    game.Tap("oneBtn");
    game.Wait(3);
    EXPECT_FALSE(game.Shows("点击屏幕跳过"));
    game.Picture("summon-offline");
    game.StartServer();
    game.Wait(5);
    game.Tap("oneBtn");
    game.WaitFor("ChouKaRewardPanel");
    game.Wait(1);
    const auto cards = game.Find("ChouKaRewardPanel").GetAllBelow<ChouKaRewardItem>();
    EXPECT_EQ(std::ranges::count_if(cards, [](const auto* card) { return card->object().scale().x > 0; }), 1)
        << "the best prize before was put away while it still grew";
}

TEST(Summon, ShowsWhatALostAnswerHasBrought) {
    Game game;
    ArriveAtPortal(game);
    game.TapWithoutAnswer("fiveBtn", "/lottery");
    game.WaitFor("ChouKaRewardPanel", 20);
    game.Wait(2);
    game.Picture("summon-lost");
    Leave(game, "ChouKaRewardPanel");
    EXPECT_EQ(Owned(tickets), 0) << "paid once";
    EXPECT_EQ(ChouKaManager::userLotteryVo->curCount, 5);
}

TEST(Summon, ShowsItsCardsAlsoToWhoHasLeftBeforeTheyCome) {
    Game game;
    ArriveAtPortal(game);
    for (const double soon : {0.5, 1.5}) {  // before the portal is open, and after
        game.Tap("oneBtn");
        game.Wait(soon);
        game.Tap("closeBtn");
        TakeRewards(game);
        game.Tap("召唤");
        game.WaitFor("ChouKaPanel");
        game.Wait(1);
    }
}

TEST(Summon, NoLateDrawTakesThePlaceOfAnother) {
    Game game;
    ArriveAtPortal(game);
    game.TapWithoutAnswer("fiveBtn", "/lottery");
    Game::onAnswer = [](const std::string& url, engine::HttpResponse& answer) {
        if (url.find("sd/answer") != std::string::npos) answer = {};
    };
    game.Tap("oneBtn");
    game.WaitFor("点击屏幕继续");
    Game::onAnswer = nullptr;
    TakeRewards(game, "summon-late");
    EXPECT_TRUE(game.Shows("点击屏幕继续")) << "the other card still shows";
    EXPECT_EQ(ChouKaManager::resultList.size(), 1u);
    Leave(game, "ChouKaRewardPanel");
    EXPECT_EQ(Owned(tickets), 0);
    EXPECT_TRUE(game.Shows("今日已召唤: 6/100")) << "the late answer knows only five";
}

// Whose patience ends before that of the connection.
TEST(Summon, ALateAnswerIsThatOfTheNextTapToo) {
    Game game;
    ArriveAtPortal(game);
    game.Tap("oneBtn");
    game.WaitFor("点击屏幕继续");
    Leave(game, "ChouKaRewardPanel");
    Game::lateness = [](const std::string& url) { return url.ends_with("/lottery") ? 13000 : 0; };
    game.Tap("oneBtn");
    game.Wait(12);
    game.Tap("oneBtn");
    game.WaitFor("ChouKaRewardPanel");
    Game::lateness = nullptr;
    game.Wait(20);
    Leave(game, "ChouKaRewardPanel");
    EXPECT_EQ(Owned(tickets), 4) << "paid once";
}

// By a player who closes the game and tries again.
TEST(Summon, TicketsArePaidOnceAlsoWhenTheAnswerWasLost) {
    constexpr int price = 270;
    Game game;
    ArriveAtPortal(game);
    game.Tap("addDiamond");
    TakeDiamonds(game, "¥ 98");
    game.Tap("btnClose");
    game.WaitUntilGone("PurchaseWindow");
    const int before = Owned(diamonds);
    const auto openTickets = [&game] {
        game.Tap("addZhaohuan");
        game.WaitFor("ChouKaBuy");
        game.Wait(0.5);
    };
    openTickets();
    game.TapWithoutAnswer("buyFiveBtn", "buyGoods");
    game.Restart();
    game.WaitFor("开始游戏");
    game.Tap("开始游戏");
    game.WaitFor("lobby");
    game.Wait(1);
    game.Tap("召唤");
    game.WaitFor("ChouKaPanel");
    game.Wait(0.5);
    openTickets();
    game.Tap("buyFiveBtn");
    TakeRewards(game, "summon-bought-again");
    EXPECT_EQ(Owned(diamonds), before - price);
    EXPECT_EQ(Owned(tickets), 10);
    game.Tap("buyFiveBtn");
    TakeRewards(game);
    EXPECT_EQ(Owned(diamonds), before - 2 * price) << "the next five";
    EXPECT_EQ(Owned(tickets), 15);
}

TEST(Summon, TellsThatTheDayIsOverAndWaitsForNothing) {
    const ChangedRules rules([](engine::Json& changed) { changed["settings"]["lotteryDayMax"] = 1; });
    Game game;
    ArriveAtPortal(game);
    game.Tap("oneBtn");
    game.WaitFor("点击屏幕继续");
    Leave(game, "ChouKaRewardPanel");
    for (int tries = 0; tries < 2; ++tries) {
        game.Tap("oneBtn");
        game.WaitFor("今日召唤次数已达上限");
        game.Wait(2);
        EXPECT_FALSE(game.Shows("数据获取中..."));
        game.WaitUntilGone("今日召唤次数已达上限");
    }
    EXPECT_EQ(Owned(tickets), 5);
}
