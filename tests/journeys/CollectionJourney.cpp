#include <gtest/gtest.h>

#include "game/data/stores/UserGoodsData.h"
#include "game/net/SendEventLogic.h"
#include "tests/journeys/Arrive.h"
#include "tests/journeys/Rewards.h"

using duskvale::SendEventLogic;

TEST(Collection, AchievementsAreToldListedAndRewarded) {
    constexpr int cards = 2;  // goods, of the first milestone
    Game game;
    Arrive(game);
    // As a run reports them.
    for (int achievement : {1, 6, 17}) SendEventLogic::AchieveComplete(achievement);
    game.WaitFor("第一桶金");
    game.Wait(0.6);
    game.Picture("achievement-told");
    game.WaitFor("热身运动", 3);
    game.WaitFor("蝴蝶步", 3);
    game.WaitUntilGone("achieveTip");

    game.Tap("成就");
    game.WaitFor("textProgress");
    game.Wait(0.5);
    game.Picture("achievements");
    EXPECT_TRUE(game.Shows("蝴蝶步")) << "a secret one is listed once it is done";
    EXPECT_FALSE(game.Shows("倒霉透顶"));
    game.Tap("成就奖励");
    game.WaitFor("全部领取");
    game.Wait(0.6);
    game.Picture("achievement-rewards");
    const int before = duskvale::UserGoodsData::GetGoodsNum(cards);
    game.Tap("全部领取");
    TakeRewards(game, "achievement-rewards-taken");
    EXPECT_GT(duskvale::UserGoodsData::GetGoodsNum(cards), before);
    EXPECT_EQ(game.Count("check"), 1);
    game.Picture("achievement-rewards-after");
    game.Tap("closeBtn");
    game.Tap("buttonBack");
    game.WaitFor("lobby");
}
