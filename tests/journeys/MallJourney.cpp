#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/net/Http.h"
#include "engine/scene/Object.h"
#include "game/data/goods/HunHuoManager.h"
#include "game/data/ids/CardIds.h"
#include "game/data/stores/MallData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserLocalData.h"
#include "game/framework/base/EM.h"
#include "game/framework/sound/SoundManager.h"
#include "game/framework/widget/UIButton.h"
#include "game/net/NetEventManager.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/ui/mall/Purchases.h"
#include "tests/journeys/Arrive.h"
#include "tests/journeys/Rewards.h"
#include "tests/journeys/RunPlayer.h"

using namespace duskvale;

namespace {

constexpr int otherworldCards = 2, diamonds = 15;
constexpr int dailySupply = 26, randomFragments = 44;  // offers

int Owned(int goods) {
    return UserGoodsData::GetGoodsNum(goods);
}

void WatchAd(Game& game, const char* picture) {
    game.WaitFor("AdConfirm");
    game.Wait(1);
    game.Picture(picture);
    game.WaitFor("奖励已获得，请关闭");
    game.Tap("closeAdBtn");
}

}  // namespace

TEST(Mall, SellsForWhatThePlayerHasWon) {
    Game game;
    Arrive(game);
    game.Wait(0.3);
    game.Picture("mall-lobby");
    game.Tap("商城");
    game.WaitFor("新手礼包");
    game.Wait(0.5);
    game.Picture("mall-packages");
    game.Tap("月度馈赠");
    game.Tap("¥ 30");
    game.WaitFor("Confirm");
    game.Wait(0.5);
    game.Tap("确定");
    game.WaitFor("每日一份，请到邮件里领取");
    game.Wait(0.5);
    game.Picture("mall-monthly");

    game.Tap("神秘商店");
    game.WaitFor("每日补给");
    game.Wait(0.5);
    game.Picture("mall-mystery");
    const auto gift = [&game] { return game.Find("每日补给").worldPosition(); };
    const engine::Vec2 place = gift();
    game.Tap("免费");
    TakeRewards(game, "mall-gift");
    game.Picture("mall-gift-taken");
    EXPECT_EQ(game.Count("已售罄"), 1);
    EXPECT_EQ(gift(), place) << "nothing moves under the finger";

    const int before = Owned(diamonds);
    game.Tap("立即换货");
    game.WaitUntil([&] { return Owned(diamonds) == before - 20; }, "the fee");
    game.Wait(0.2);
    game.Tap("立即换货");
    game.Wait(0.5);
    EXPECT_EQ(game.Read("textPropertyDiamond"), std::to_string(before - 20)) << "he has not seen the new goods yet";

    game.Tap("幻石");
    game.WaitFor("幻石X60");
    game.Wait(0.5);
    game.Picture("mall-diamonds");
    game.Tap("¥ 6");
    game.WaitFor("Confirm");
    game.Wait(0.5);
    game.Picture("mall-present");
    game.Tap("确定");
    TakeRewards(game);
    EXPECT_EQ(Owned(diamonds), before - 20 + 60);

    game.Tap("去看看");
    game.WaitFor("观看并领取");
    game.Wait(0.5);
    game.Picture("mall-advertisement");
    game.Tap("观看并领取");
    WatchAd(game, "advertisement");
    TakeRewards(game);
    EXPECT_EQ(Owned(diamonds), before - 20 + 60 + 10);
    // Nobody watches for nothing, also on another device, which has not counted.
    DuskvaleGameConfig::Now->adLimit = 1;
    UserLocalData::ins->adDayData = {};
    game.Tap("去看看");
    game.WaitFor("今日免费次数已用完");
    game.Wait(0.5);
    game.Picture("mall-advertisements-over");
    game.Tap("closeBtn");
    game.WaitUntilGone("AdWindow");
    game.Tap("btnLevel");
    game.WaitFor("SoulHelpPanel");
    game.Wait(0.6);
    game.Picture("mall-level");
    game.TapAt({0, -620});
    game.WaitUntilGone("SoulHelpPanel");
    game.Tap("btnClose");
    game.WaitUntilGone("PurchaseWindow");
    game.Wait(0.3);
    game.Picture("mall-left");

    game.Tap("商城");
    game.Wait(0.5);
    game.Tap("神秘商店");
    game.Wait(1);
    game.Picture("mall-mystery-again");
    EXPECT_LT(gift().y, place.y) << "what is sold out comes last";
    const auto restock = [&](int bought) {
        EM::Send(MallPurchased{MallType::ShenMi, {{dailySupply, bought, 0}, {randomFragments, 0, 900}}});
        game.Wait(0.5);
        return gift();
    };
    const engine::Vec2 fresh = restock(0);
    EXPECT_EQ(restock(1), fresh) << "new goods have brought it back, and it is sold out anew";
    UserGoodsData::Instance->allGoods[otherworldCards] = 900;
    Purchases::Buy(randomFragments);
    game.WaitFor("花费900异界卡购买随机卡牌碎片×30？");
    game.Wait(0.5);
    game.Picture("mall-random");
}

TEST(Mall, StaminaComesForAdvertisementsAndDiamonds) {
    Game game;
    Arrive(game);
    HunHuoManager::freeCountUsed = 5;  // yesterday
    game.Tap("hunhuoBtn");
    game.WaitFor("HunHuoWindow");
    game.Wait(0.5);
    const int before = HunHuoManager::count;
    game.Tap("freeBtn");
    game.WaitFor("AdConfirm");
    game.Wait(0.5);
    game.Tap("closeAdBtn");
    game.WaitFor("Confirm");
    game.Wait(0.5);
    game.Tap("确定");
    game.WaitUntilGone("AdConfirm");
    EXPECT_EQ(HunHuoManager::count, before);

    game.Wait(0.5);
    game.Tap("freeBtn");
    WatchAd(game, "advertisement-2");
    TakeRewards(game);
    EXPECT_EQ(HunHuoManager::count, before + 10);
    game.Picture("stamina-cooldown");
    for (const char* answer : {"取消", "确定"}) {
        EXPECT_EQ(Owned(diamonds), 100) << "nothing is bought without a yes";
        game.Tap("buyBtn");
        game.WaitFor("花费20幻石购买魂火×20？");
        game.Wait(0.5);
        game.Tap(answer);
        game.Wait(0.5);
    }
    TakeRewards(game);
    EXPECT_EQ(HunHuoManager::count, before + 30);
    EXPECT_EQ(Owned(diamonds), 80);
    game.Tap("buyBtn");
    TakeRewards(game);
    EXPECT_EQ(Owned(diamonds), 60) << "asked once is enough";
    for (int more = 0; more < 3; ++more) {
        game.Tap("buyBtn");
        TakeRewards(game);
    }
    EXPECT_EQ(Owned(diamonds), 0);
    EXPECT_TRUE(game.Find("buyBtn").Get<UIButton>()->Disable()) << "five a day";
    game.Picture("stamina-sold-out");
}

TEST(Mall, AStallInARunSaysHowManyCoinsAreMissing) {
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.StartAgain(1);
    player.StepOnto(CardFactory::CreateCard(CardIds::KaPianShangDian));
    game.WaitFor("buyBtn");
    game.Wait(1);
    game.Tap("buyBtn");
    game.WaitFor("金币还差" + std::to_string(20 - RoleCard::Me->coins) + "，来源：金币牌、宝箱");
    game.Wait(0.5);
    game.Picture("mall-stall");

    // Other offers whose answer finds him on his way are there in the next stall.
    const int before = Owned(otherworldCards);
    game.TapWithoutAnswer("refreshBtn", "refreshStore");
    game.Back();
    game.WaitUntilGone("buyBtn");
    game.WaitUntil([&] { return Owned(otherworldCards) < before; }, "the price");
    const int after = Owned(otherworldCards);
    player.StepOnto(CardFactory::CreateCard(CardIds::KaPianShangDian));
    game.WaitFor("buyBtn");
    game.Wait(1);
    const std::string price = game.Read("refreshCost");
    game.Tap("refreshBtn");
    game.Wait(1);
    game.Picture("mall-stall-refreshed");
    EXPECT_NE(game.Read("refreshCost"), price);
    EXPECT_EQ(Owned(otherworldCards), after) << "paid once";

    // When it finds him in the next stall, those that he sees stay until he taps.
    bool isThere = false, hasCome = false;
    game.TapWithoutAnswer("refreshBtn", "refreshStore");
    Game::onAnswer = [&](const std::string& url, engine::HttpResponse& answer) {
        if (!url.ends_with("sd/answer")) return;
        hasCome = isThere;
        if (!isThere) answer = {};
    };
    game.Back();
    game.WaitUntilGone("buyBtn");
    player.StepOnto(CardFactory::CreateCard(CardIds::KaPianShangDian));
    game.WaitFor("buyBtn");
    game.Wait(1);
    game.Tap("refreshBtn");
    game.Wait(1);
    const auto offers = [&game] { return game.Read("slot1") + game.Read("slot2") + game.Read("slot3"); };
    const std::string seen = offers();
    isThere = true;
    game.WaitUntil([&] { return hasCome; }, "the answer", 40);
    Game::onAnswer = nullptr;
    game.Wait(1);
    EXPECT_EQ(offers(), seen);
    const int paid = Owned(otherworldCards);
    game.Tap("refreshBtn");
    game.Wait(1);
    EXPECT_NE(offers(), seen);
    EXPECT_EQ(Owned(otherworldCards), paid);

    // Who loses his patience in the moment in which they come has not seen them.
    game.TapWithoutAnswer("refreshBtn", "refreshStore");
    game.WaitUntil([&] { return Owned(otherworldCards) < paid; }, "the price");
    const int once = Owned(otherworldCards);
    game.Wait(0.2);
    game.Tap("refreshBtn");
    game.Wait(0.5);
    EXPECT_EQ(Owned(otherworldCards), once);
    game.Back();
    game.WaitUntilGone("buyBtn");
}

TEST(Mall, FillsItsShelvesOnceTheServerIsBack) {
    Game game;
    Arrive(game);
    game.StopServer();
    game.Tap("商城");
    game.WaitFor("PurchaseWindow");
    game.Wait(12);
    game.Picture("mall-offline");
    EXPECT_FALSE(game.Shows("新手礼包"));
    EXPECT_TRUE(game.Shows("暂时连不上商城，恢复后会自动显示"));
    game.StartServer();
    game.WaitFor("新手礼包", 60);
    EXPECT_FALSE(game.Shows("暂时连不上商城，恢复后会自动显示"));
}

TEST(Mall, FillsItsShelvesOnceTheLoginIsRenewed) {
    Game game;
    Arrive(game);
    NetEventManager::LoginToken = "unknown";
    game.Tap("商城");
    game.WaitFor("新手礼包", 30);
    EXPECT_FALSE(game.Shows("暂时连不上商城，恢复后会自动显示"));
}

// It has them by its own clock. That of this device is nine hours ahead.
TEST(Mall, AsksOnceForNewGoodsWhenTheServerHasThem) {
    constexpr std::int64_t ahead = 9 * 3600;
    Game game;
    engine::Clock::Hold(engine::Clock::UnixMs() + 1000 * ahead);
    int asked = 0;
    Game::onAnswer = [&asked](const std::string& url, engine::HttpResponse& response) {
        response.date -= ahead;
        asked += url.find(Requests::GetMallData::at.path) != std::string::npos;
    };
    Arrive(game);
    game.Tap("商城");
    game.WaitFor("新手礼包");
    game.Wait(0.5);
    game.Tap("神秘商店");
    game.WaitFor("每日补给");
    asked = 0;
    game.Wait(30);
    EXPECT_EQ(asked, 0);
    game.StopServer();
    engine::Clock::Hold(1000 * (MallData::ins->refreshTime + ahead));
    game.Wait(90);
    game.Picture("mall-overdue");
    EXPECT_EQ(asked, 1);
    game.StartServer();
    game.WaitUntil([&] { return asked == 2; }, "another look at the goods", 60);
    Game::onAnswer = nullptr;
}

TEST(Mall, ShowsWhatWasBoughtAlsoWhenTheAnswerWasLost) {
    Game game;
    Arrive(game);
    game.Tap("商城");
    game.WaitFor("新手礼包");
    game.Wait(0.5);
    game.Tap("神秘商店");
    game.WaitFor("每日补给");
    game.Wait(0.5);
    game.TapWithoutAnswer("免费", "buyGoods");
    // It comes when there are other goods.
    Game::onAnswer = [](const std::string& url, engine::HttpResponse& answer) {
        if (url.ends_with("sd/answer")) answer = {};
    };
    game.Wait(0.5);
    game.Tap("立即换货");
    game.Wait(1);
    const std::string goods = game.Read("itemBox");
    Game::onAnswer = nullptr;
    TakeRewards(game, "mall-lost");
    EXPECT_TRUE(game.Shows("已售罄"));
    EXPECT_EQ(game.Read("itemBox"), goods);
}
