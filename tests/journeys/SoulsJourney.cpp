#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/scene/Object.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserMonsterData.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "tests/journeys/Arrive.h"
#include "tests/journeys/Rewards.h"

using namespace duskvale;

namespace {

bool IsMarked(const Game& game, const char* button) {
    return game.Find(button).FindPath("hasNew")->activeSelf();
}

}  // namespace

TEST(Souls, ProduceWhatIsTakenOnce) {
    constexpr int experience = 10;
    Game game;
    Arrive(game);
    EXPECT_FALSE(IsMarked(game, "gwzhBtn"));
    game.Tap("怪物之魂");
    game.WaitFor("战胜怪物，便有机会获得它的魂");
    game.Wait(0.5);
    game.Picture("souls-none");
    EXPECT_NE(game.Read("SoulPanel").find("挂机时间: 00:00"), std::string::npos) << "nothing gathers yet";
    game.Tap("closeBtn");
    game.WaitFor("lobby");
    game.Wait(0.5);
    for (const int monster : {1, 2, 3, 25}) SendEventLogic::Ask(Requests::SoulCollect{monster});
    game.WaitUntil([] { return UserMonsterData::NormalCount == 3 && UserMonsterData::BossCount == 1; }, "four souls");
    EXPECT_TRUE(IsMarked(game, "gwzhBtn"));
    game.Picture("souls-lobby");
    game.Tap("怪物之魂");
    game.WaitFor("+3/每小时");
    game.Wait(2);
    game.Picture("souls");

    const int before = UserGoodsData::GetGoodsNum(experience);
    game.Tap("领取");
    TakeRewards(game, "souls-taken");
    EXPECT_EQ(UserGoodsData::GetGoodsNum(experience), before + 3 * 7);
    EXPECT_FALSE(IsMarked(game, "guaJiJiangLiBtn"));

    // The server's clock decides, whatever the device's says.
    engine::Clock::Advance(3 * 3600 * 1000);
    game.Wait(0.1);
    EXPECT_TRUE(IsMarked(game, "guaJiJiangLiBtn"));
    game.Picture("souls-after-three-hours");
    game.Tap("领取");
    game.WaitFor("怪物之魂每1小时产出一次，请稍后再来");
    EXPECT_EQ(UserGoodsData::GetGoodsNum(experience), before + 3 * 7);

    game.Tap("魂之来源");
    game.WaitFor("树桩怪之魂");
    game.Wait(0.5);
    game.Picture("souls-origins");
    game.TapAt({0, -620});
    game.WaitUntilGone("树桩怪之魂");
    game.Tap("helpBtn");
    game.Wait(0.6);
    game.Picture("souls-rules");
    game.TapAt({0, -620});
    game.WaitUntilGone("SoulHelpPanel");
    TakeRewardsOfCollecting(game);
    game.Tap("closeBtn");
    game.WaitFor("lobby");
}
