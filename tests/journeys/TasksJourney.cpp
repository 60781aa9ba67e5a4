#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/scene/Object.h"
#include "game/data/stores/DayRewardData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/framework/window/UIM.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "tests/journeys/Arrive.h"
#include "tests/journeys/Rewards.h"

using namespace duskvale;

namespace {

constexpr int otherworldCards = 2, equipDust = 14;

int Owned(int goods) {
    return UserGoodsData::GetGoodsNum(goods);
}

void OpenTasks(Game& game, const char* tab) {
    game.Tap("任务");
    game.WaitFor("TaskPanel");
    game.Wait(0.3);
    game.Tap(tab);
    game.Wait(0.8);
}

}  // namespace

TEST(Tasks, RewardWhatThePlayerDoes) {
    Game game;
    Arrive(game);
    game.Picture("tasks-lobby");
    OpenTasks(game, "每日任务");
    game.Picture("tasks-daily");
    game.Tap("每周任务");
    game.Wait(0.8);
    game.Picture("tasks-weekly");
    game.Tap("closeBtn");
    game.WaitUntilGone("TaskPanel");

    // The daily gift is free.
    game.Tap("商城");
    game.Wait(0.5);
    game.Tap("神秘商店");
    game.WaitFor("每日补给");
    game.Wait(0.5);
    game.Tap("免费");
    TakeRewards(game);
    game.Tap("btnClose");
    game.WaitUntilGone("PurchaseWindow");

    OpenTasks(game, "每日任务");
    game.Picture("tasks-done");
    game.Tap("领取");
    TakeRewards(game);
    EXPECT_EQ(game.Count("领取"), 0);
    game.Picture("tasks-taken");
    game.Tap("荒野补给");
    game.Wait(0.5);
    game.Picture("tasks-supply");
    // A finger that is faster than the tabs fade.
    for (const char* tab : {"每日任务", "荒野补给", "每日任务", "荒野补给"}) game.Tap(tab);
    game.Wait(0.5);
    game.Tap("领取补给");
    game.WaitFor("暂没有可领取奖励，快去完成任务吧");

    const int diamonds = Owned(15);
    game.Tap("开启");
    game.WaitFor("OrderSupplyPanel");
    game.Wait(0.6);
    game.Picture("tasks-order");
    game.Tap("收下");
    TakeRewards(game);
    game.WaitUntilGone("OrderSupplyPanel");
    EXPECT_EQ(Owned(15), diamonds + 300);
    game.WaitFor("全部领取");
    game.Picture("tasks-supply-open");
}

TEST(Tasks, LeadToWhereTheyAreDone) {
    Game game;
    Arrive(game);
    const struct {
        const char *tab, *task, *window;
    } ways[] = {
        {"每日任务", "完成2次征途", "ChapterSelectWindow"},  {"每日任务", "提升1次卡牌或角色等级", "CardGroupWindow"},
        {"每日任务", "领取1次怪物之魂奖励", "SoulPanel"},    {"每日任务", "召唤1次", "ChouKaPanel"},
        {"每日任务", "在商城获得1件商品", "PurchaseWindow"}, {"每日任务", "观看1次广告", "AdWindow"},
        {"每周任务", "本周符文升星2次", "FuwenPanel"}};
    for (const auto& way : ways) {
        SCOPED_TRACE(way.task);
        OpenTasks(game, way.tab);
        const engine::Object& button = *game.Find(way.task).parent()->FindPath("tiaozhan");
        game.TapAt(button.ToWorld(button.rect().Center()));
        game.WaitFor(way.window);
        game.Wait(2);
        UIM::SwitchWindow("lobby");
        game.WaitFor("lobby");
        game.Wait(0.5);
    }
}

TEST(Tasks, GreetThePlayerEachDay) {
    Game game;
    Arrive(game);
    game.Tap("签到");
    game.WaitFor("DayPanel");
    game.Wait(0.6);
    const int dust = Owned(equipDust), cards = Owned(otherworldCards);
    game.Tap("第2天");
    game.WaitFor("亲，这个奖励还没到领取时间哦");
    game.Picture("days-first");
    game.Tap("第1天");
    TakeRewards(game);
    EXPECT_EQ(Owned(equipDust), dust + 50);
    game.Tap("第1天");
    game.WaitFor("已经领过的奖励，不能重复领取哦");

    // The server's day counts, whatever the device's clock says.
    game.Restart([] { engine::Clock::Advance(24 * 3600000); });
    game.WaitFor("开始游戏");
    game.Tap("开始游戏");
    game.WaitFor("lobby");
    game.Wait(1);
    EXPECT_FALSE(game.Shows("DayMainPanel"));
    game.Tap("签到");
    game.WaitFor("DayPanel");
    game.Wait(0.6);
    game.Tap("第2天");
    game.WaitFor("亲，这个奖励还没到领取时间哦");
    game.Tap("closeBtn");
    game.WaitUntilGone("DayPanel");
    EXPECT_EQ(Owned(otherworldCards), cards);

    // As if it had come for the server as well.
    TaskStatusVo first = *DayRewardData::ins->GetLoginTaskStatus(401),
                 second = *DayRewardData::ins->GetLoginTaskStatus(402);
    first.completeValue = second.completeValue = 2;
    DayRewardData::UpdateLoginTask({first, second});
    game.Picture("days-lobby");
    UIM::Switch<LobbyWindow>();
    game.WaitFor("DayMainPanel");
    game.Wait(0.6);
    game.Picture("days-notice");
    game.Tap("查看");
    game.WaitFor("TaskPanel");
    game.WaitUntilGone("DayMainPanel");
}
