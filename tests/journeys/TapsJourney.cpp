#include <gtest/gtest.h>

#include "engine/net/Http.h"
#include "engine/scene/Object.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/goods/GameGoods.h"
#include "game/data/ids/CardIds.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserLocalData.h"
#include "game/framework/window/UIM.h"
#include "game/ui/ItemTips.h"
#include "game/ui/run/RewardPanel.h"
#include "game/ui/summon/ChouKaManager.h"
#include "game/ui/summon/ChouKaRewardPanel.h"
#include "game/ui/tasks/TaskPanel.h"
#include "tests/journeys/RunPlayer.h"

using namespace duskvale;

namespace {

// What the player pays for, asked of the server since the last look.
class Spent {
  public:
    Spent() {
        Game::onAnswer = [this](const std::string& url, engine::HttpResponse&) {
            count += url.ends_with("buyGoods") || url.ends_with("refreshMall") || url.ends_with("lottery");
        };
    }
    ~Spent() { Game::onAnswer = nullptr; }
    int Take() { return std::exchange(count, 0); }

  private:
    int count = 0;
};

// An impatient finger taps once more on what it has just closed or left.
void TapTwiceAnyFast(Game& game, const engine::Object& button, const std::function<void()>& cover,
                     const std::function<bool()>& isSpent, int longestMs = 800) {
    constexpr int tapMs = 100;
    const std::string name = button.name;
    const engine::Vec2 place = button.worldPosition();
    for (int ms = tapMs; ms < longestMs; ms += 50) {
        cover();
        game.TapAt(place);
        game.Wait((ms - tapMs) / 1000.0);
        game.TapAt(place);
        game.Wait(1.2);
        ASSERT_FALSE(isSpent()) << name << " after " << ms << " ms";
    }
}

}  // namespace

TEST(Taps, TheSecondOfAnImpatientFingerBuysNothing) {
    Game game;
    Arrive(game);
    Spent spent;
    const auto isSpent = [&] { return spent.Take() > 0; };

    game.Tap("召唤");
    game.WaitFor("ChouKaPanel");
    game.Wait(1);
    game.Tap("oneBtn");  // the free one
    game.WaitFor("点击屏幕继续");
    game.Wait(0.5);
    game.TapAt({0, -600});
    game.WaitUntilGone("ChouKaRewardPanel");
    game.Wait(0.5);
    EXPECT_TRUE(isSpent());
    const auto summoned = [&] {
        UIM::Open<ChouKaRewardPanel>([](ChouKaRewardPanel& window) { window.SetData(ChouKaManager::resultList); });
        game.WaitFor("点击屏幕继续");
        game.Wait(0.3);
    };
    TapTwiceAnyFast(game, game.Find("oneBtn"), summoned, isSpent);

    game.Tap("addZhaohuan");
    game.WaitFor("ChouKaBuy");
    game.Wait(0.5);
    const auto bought = [&] {
        RewardItemVo ticket;
        ticket.type = RewardType::Currency;
        ticket.id = GoodsManager::Zhaohuan;
        ticket.num = 1;
        NetHost::Now().ShowReward({ticket});
        game.WaitFor("获得奖励");
        game.Wait(1);
    };
    TapTwiceAnyFast(game, game.Find("buyOneBtn"), bought, isSpent);
    game.Tap("buyOneBtn");
    game.WaitFor("获得奖励");
    EXPECT_TRUE(isSpent()) << "who means it still buys";
    game.Wait(1);
    game.TapAt({0, -600});
    game.WaitUntilGone("获得奖励");
    game.Wait(0.5);
    game.Back();
    game.WaitUntilGone("ChouKaBuy");

    game.Tap("addDiamond");
    game.WaitFor("PurchaseWindow");
    game.Tap("神秘商店");
    game.WaitFor("立即换货");
    game.Wait(0.5);
    const auto explained = [&] {
        ItemTips::Open(GameGoods::Create(*GoodsManager::GetGameGoods(GoodsManager::Diamond), 1));
        game.Wait(0.5);
    };
    TapTwiceAnyFast(game, game.Find("btnRefresh"), explained, isSpent);
}

// Offers lie where a task leads to them.
TEST(Taps, TheSecondOfAnImpatientFingerBuysNothingWhereATaskLeads) {
    Game game;
    Arrive(game);
    // He can pay for each, and has bought there before.
    UserGoodsData::GoodsChange({{GoodsManager::Diamond, 1000}, {GoodsManager::YiJieKa(), 1000}}, 0);
    UserLocalData::ins->mysteryItemBuyConfirmTip = false;
    const auto openTasks = [&] {
        UIM::SwitchWindow("lobby");
        game.WaitFor("lobby");
        game.Wait(0.5);
        TaskPanel::Open(TaskPanel::Daily);
        game.WaitFor("在商城获得1件商品");
        game.Wait(0.8);
    };
    openTasks();
    Spent spent;
    TapTwiceAnyFast(
        game, *game.Find("在商城获得1件商品").parent()->FindPath("tiaozhan"), openTasks,
        [&] { return spent.Take() > 0; }, 500);
    EXPECT_TRUE(game.Shows("立即换货"));
}

// Nobody comes back to the stall in a run.
TEST(Taps, TheSecondOfAnImpatientFingerLeavesNoStall) {
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.StartAgain(1);
    player.StepOnto(CardFactory::CreateCard(CardIds::KaPianShangDian));
    game.WaitFor("buyBtn");
    game.Wait(1);
    const auto described = [&] {
        game.Tap("slot1");
        game.WaitFor("CardDescribeWindow");
        game.Wait(0.8);
    };
    TapTwiceAnyFast(game, game.Find("closeButton"), described, [&] { return !game.Shows("storePanel"); });
}

// Nor to the offer of more goods, while he reads what the first are for.
TEST(Taps, TheSecondOfAnImpatientFingerRefusesNoOffer) {
    Game game;
    Arrive(game);
    const GameGoods diamonds = GameGoods::Create(*GoodsManager::GetGameGoods(GoodsManager::Diamond), 10);
    RewardPanel::Open({diamonds}, {}, MoreBtnType::More, [](RewardPanel&) { return false; });
    game.WaitFor("moreBtn");
    game.Wait(1.5);
    const auto explained = [&] {
        ItemTips::Open(diamonds);
        game.Wait(0.5);
    };
    TapTwiceAnyFast(game, game.Find("okBtn"), explained, [&] { return !game.Shows("moreBtn"); });
    game.Tap("okBtn");
    game.WaitUntilGone("获得奖励");
}
