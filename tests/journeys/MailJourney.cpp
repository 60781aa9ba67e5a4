#include <gtest/gtest.h>

#include "engine/scene/Object.h"
#include "game/data/stores/UserGoodsData.h"
#include "tests/journeys/Arrive.h"
#include "tests/journeys/Rewards.h"

using namespace duskvale;

namespace {

constexpr int diamond = 15;

bool IsMarked(const Game& game) {
    return game.Find("mailBtn").FindPath("hasNew")->activeSelf();
}

}  // namespace

TEST(Mail, IsReadTakenAndThrownAway) {
    Game game;
    Arrive(game);
    game.WaitUntil([&] { return IsMarked(game); }, "a mark on the mail");
    game.Picture("mail-lobby");
    game.Tap("mailBtn");
    game.WaitFor("守夜人的来信");
    game.Wait(0.5);
    game.Picture("mail-list");
    game.Tap("删除已读");
    game.WaitFor("没有可删除的邮件");
    game.WaitUntilGone("没有可删除的邮件");

    const int before = UserGoodsData::GetGoodsNum(diamond);
    game.Tap("守夜人的来信");
    game.WaitFor("来信");
    game.Wait(0.6);
    game.Picture("mail-letter");
    game.Tap("删除");
    game.WaitFor("物品还未领取，请领取后再删除");
    game.Tap("领取");
    TakeRewards(game, "mail-gifts");
    EXPECT_EQ(UserGoodsData::GetGoodsNum(diamond), before + 30);
    game.WaitFor("已领取");
    game.Picture("mail-taken");
    game.Tap("删除");
    game.WaitFor("信箱空空，只有风来过");
    game.Wait(0.6);
    game.Picture("mail-none");
    game.Tap("closeBtn");
    game.WaitUntilGone("MailPanel");
    EXPECT_FALSE(IsMarked(game));
}

TEST(Mail, GivesAllGiftsAtOnceAndKeepsItsPlace) {
    Game game;
    Arrive(game);
    const int before = UserGoodsData::GetGoodsNum(diamond);
    game.Tap("mailBtn");
    game.WaitFor("守夜人的来信");
    game.Wait(0.5);
    // The answer gets lost, and finds the player in the lobby.
    game.TapWithoutAnswer("全部领取", "mail/reward");
    game.Tap("closeBtn");
    game.WaitUntilGone("MailPanel");
    TakeRewards(game, "mail-gifts-late");
    EXPECT_EQ(UserGoodsData::GetGoodsNum(diamond), before + 30);
    game.Tap("mailBtn");
    game.WaitFor("守夜人的来信");
    game.Wait(0.5);
    game.Tap("全部领取");
    game.WaitFor("没有可物品领取");

    game.Restart();
    game.WaitFor("开始游戏");
    game.Tap("开始游戏");
    game.WaitFor("lobby");
    game.Wait(0.5);
    EXPECT_FALSE(IsMarked(game));
    game.Tap("mailBtn");
    game.WaitFor("已读");
    game.Wait(0.5);
    game.Picture("mail-read");
    game.Tap("删除已读");
    game.WaitFor("信箱空空，只有风来过");
}
