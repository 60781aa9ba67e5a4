#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/data/config/ChapterCfg.h"
#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/data/stores/AchieveData.h"
#include "game/data/stores/ChapterData.h"
#include "game/rules/modes/EndLessMapData.h"
#include "game/ui/endless/EndlessBuffPanel.h"
#include "tests/journeys/Progress.h"
#include "tests/journeys/RunPlayer.h"

using namespace duskvale;

namespace {

void EnterEndless(Game& game) {
    game.Tap("endlessBtn");
    game.WaitFor("btnEndless");
    game.Wait(1);
    game.Tap("btnEndless");
}

}  // namespace

TEST(Endless, ARunGathersStarsAndBuffsUntilDeath) {
    Game game;
    Arrive(game);
    EnterEndless(game);
    game.WaitFor("击败兽人头领后开启");
    game.Tap("btnClose");
    game.WaitFor("lobby");
    WinNodes(game, 1, 3);
    game.Wait(1);

    EnterEndless(game);
    game.WaitFor("RankBtn");
    game.Wait(1);
    game.Picture("endless-floors");
    game.Tap("挑战");
    game.WaitFor("startBtn");
    game.Wait(1.5);
    game.Picture("endless-role");
    game.Tap("startBtn");
    game.WaitFor("handCardPanel");
    game.WaitUntil(TurnFlow::CanOperate, "the first turn");
    RunPlayer player(game);
    EndLessMapData& run = *EndLessMapData::Instance();

    player.StepOnto(CardFactory::CreateCard(CardIds::WuJinNengLi));
    game.WaitFor("选择强化");
    game.Wait(1);
    game.Picture("endless-buffs");
    // A card is offered as it will be.
    constexpr int levels = 3;
    game.Find("item1").Get<EndlessBuffItem>()->SetData({EndlessBuffType::CardLv, levels, 3, CardIds::GongJian});
    const auto raised = CardFactory::CreateCard(CardIds::GongJian, run.GetCardLv(CardIds::GongJian) + levels);
    EXPECT_THAT(game.Read("item1"),
                testing::HasSubstr("\u00A0" + std::to_string(raised->GetFinalVal()) + "\u00A0点伤害"));
    game.Tap("换一批");
    game.WaitFor("奖励已获得，请关闭");
    game.Tap("closeAdBtn");
    game.WaitUntilGone("换一批");
    game.Wait(1);
    // One that lasts: the others act at once and are not kept.
    std::string text;
    for (const char* item : {"item4", "item3", "item2", "item1"}) {
        text = game.Read(item);
        if (text.starts_with("恢复") || text.starts_with("获得")) continue;
        game.Tap(item);
        break;
    }
    game.Wait(0.4);
    game.Picture("endless-buff-taken");
    game.WaitUntilGone("选择强化");
    ASSERT_TRUE(player.WaitForTurn());
    game.Tap("stepBtn");
    game.WaitFor("已有强化");
    game.Wait(0.5);
    game.Picture("endless-buff-list");
    EXPECT_EQ(run.GetBuffCount(), 1);
    EXPECT_EQ(game.Count("remark"), 1);
    EXPECT_THAT(text, testing::HasSubstr(game.Read("remark")));
    game.Tap("closeBtn");
    game.WaitUntilGone("已有强化");

    run.stepCount = run.NowEndLessCfg()->starConfig[0] - 1;
    player.StepOnto(CardFactory::CreateCard(1));
    game.Wait(1.3);
    game.Picture("endless-star");
    EXPECT_EQ(run.nowStar, 1);
    ASSERT_TRUE(player.WaitForTurn());
    game.WaitUntilGone("获得新的星星");
    game.Tap("boxBtn");
    game.WaitFor("本局收获");
    game.Wait(1);
    game.Picture("endless-box");
    game.Tap("lootClose");
    game.WaitUntilGone("本局收获");

    while (player.WaitForTurn()) {
        RoleCard::Me->nowHp = 1;
        RoleCard::Me->armor = 0;
        RoleCard::Me->SetWeapon(nullptr);
        player.StepOnto(CardFactory::CreateMonster(22));
        game.Wait(0.5);
    }
    const int steps = run.stepCount;
    game.WaitFor("冒险结束");
    game.Wait(3);
    game.Picture("endless-over");
    EXPECT_TRUE(game.Shows("新纪录！"));
    game.TapAt({0, -600});
    game.WaitFor("获得奖励");
    game.Wait(0.6);
    game.Tap("okBtn");  // too early, while it still comes
    game.Wait(1);
    game.Picture("endless-rewards");
    // The answer to an advertisement gets lost: another would be watched for nothing, and the goods come all the same.
    const int extras = game.Count("isEx");
    game.Tap("moreBtn");
    game.WaitFor("奖励已获得，请关闭");
    game.TapWithoutAnswer("closeAdBtn", "ad/reward");
    EXPECT_FALSE(game.Shows("moreBtn"));
    game.WaitUntil([&] { return game.Count("isEx") == extras + 1; }, "the sight of the goods");
    game.Wait(1);
    game.Picture("endless-more-rewards");
    game.Tap("okBtn");
    game.WaitFor("RankBtn");
    game.Wait(1.5);
    game.Picture("endless-floors-after");
    EXPECT_TRUE(game.Shows(std::to_string(steps) + "步"));
    EXPECT_EQ(ChapterData::Instance->GetEndlessStat(1, 1), std::pair(steps, 1));
    game.Tap("closeBtn");
    game.WaitFor("btnEndless");
    game.Wait(1);
    game.Tap("btnClose");
    game.WaitFor("最高" + std::to_string(steps) + "步");
}

// Nobody tells of the tablet at the foot of the floors.
TEST(Endless, AStoneTabletGlowsForQuickFingers) {
    Game game;
    Arrive(game);
    WinNodes(game, 1, 3);
    EnterEndless(game);
    game.WaitFor("RankBtn");
    game.Wait(1);
    for (int tap = 0; tap < 40 && !AchieveData::AchieveStat(AchieveIds::StoneTablet); ++tap) {
        game.TapAt({0, -605});
        game.Wait(0.1);
    }
    game.Picture("endless-tablet");
    EXPECT_TRUE(AchieveData::AchieveStat(AchieveIds::StoneTablet));
    game.Tap("closeBtn");
    game.WaitFor("btnEndless");
    EXPECT_FALSE(game.Shows("shiBanBtn"));
}

TEST(Endless, ARunIsSettledFromItsBox) {
    Game game;
    Arrive(game);
    WinNodes(game, 1, 3);
    EnterEndless(game);
    game.WaitFor("RankBtn");
    game.Wait(1);
    game.Tap("挑战");
    game.WaitFor("startBtn");
    game.Wait(1.5);
    // On the first floor of the second chapter.
    NetEventManager::RegisterEvent(Constants::ReceiveEventCode::GameStart, [](const NetEventData& event) {
        auto record = engine::FromJson<GameStartResult>(engine::Json::parse(event.data));
        record.chapter = 2;
        NetHost::Now().GameStart(record);
    });
    game.Tap("startBtn");
    game.WaitFor("handCardPanel");
    RunPlayer player(game);
    for (int turn = 0; turn < 3; ++turn) player.Turn();
    ASSERT_TRUE(player.WaitForTurn());
    game.Tap("boxBtn");
    game.Wait(1);
    game.Picture("endless-box-empty");
    for (const char* answer : {"取消", "确定"}) {
        game.Tap("jieSuanBtn");
        game.WaitFor("确定");
        game.Wait(0.5);
        game.Tap(answer);
        game.Wait(0.5);
    }
    game.WaitFor("冒险结束");
    game.Wait(3);
    // As the list calls it, which counts on through the chapters.
    const std::size_t before = ChapterCfgManager::GetChapterInfo(1)->endless.size();
    EXPECT_THAT(game.Read("floorText"), testing::EndsWith("第" + std::to_string(before + 1) + "层"));
    game.TapAt({0, -600});
    game.WaitUntilGone("冒险结束");
    game.Wait(1);
    if (game.Shows("okBtn")) game.Tap("okBtn");
    game.WaitFor("RankBtn");
}
