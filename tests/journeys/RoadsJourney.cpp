#include <gtest/gtest.h>

#include "game/data/config/ChapterCfg.h"
#include "game/data/config/RoleVo.h"
#include "game/data/goods/HunHuoManager.h"
#include "game/data/stores/CardSetData.h"
#include "game/data/stores/ChapterData.h"
#include "game/data/stores/UserCardsData.h"
#include "game/data/stores/UserRoleData.h"
#include "game/framework/base/EM.h"
#include "game/ui/role/RoleViewContent.h"
#include "tests/journeys/ChangedRules.h"
#include "tests/journeys/Rewards.h"
#include "tests/journeys/RunPlayer.h"

using namespace duskvale;

namespace {

void GoToChapters(Game& game) {
    game.Tap("征途");
    game.WaitFor("ChapterSelectWindow");
    game.Wait(1);
}

}  // namespace

TEST(Roads, LeadFromTheLobbyIntoARun) {
    Game game;
    Arrive(game);
    GoToChapters(game);
    game.Picture("roads-chapter");
    game.Tap("boss2");
    game.WaitFor("boss还未解锁，请先击败前序boss");
    game.Tap("hardBtn");
    game.WaitFor("通关本章普通模式和前面章节的梦魇模式后开启");
    game.Wait(2);

    game.Tap("next");
    game.WaitFor("击败上一章的所有首领后开启");
    game.Wait(1);
    game.Picture("roads-locked");
    EXPECT_FALSE(game.Shows("出发"));
    game.Tap("prev");
    game.WaitFor("出发");
    game.Wait(1);
    game.Tap("首胜奖励");
    game.Wait(1);
    game.Picture("roads-reward");
    game.Tap("20");
    game.WaitFor("异界卡");
    EXPECT_TRUE(game.Shows("拥有: 50"));
    game.Wait(0.5);
    game.Picture("roads-goods");
    game.TapAt({0, 600});
    game.WaitUntilGone("异界卡");
    game.Tap("20");
    game.WaitFor("异界卡");
    game.Wait(0.5);
    game.Tap("closeBtn");
    game.WaitUntilGone("异界卡");
    game.TapAt({0, 600});
    game.Wait(0.5);

    game.Tap("出发");
    game.WaitFor("roleSelect");
    game.Wait(1);
    game.Picture("roads-role");
    game.Tap("开始");
    game.Wait(0.6);
    game.Picture("roads-fly");
    game.WaitFor("handCardPanel");
    game.WaitUntil(TurnFlow::CanOperate, "the first turn");
    game.Wait(1);
    game.Picture("roads-run");
    const BaseMapData& run = *BaseMapData::Instance;
    EXPECT_EQ(run.chapterId, 1);
    EXPECT_EQ(run.nodeNo, 1);
    EXPECT_EQ(RoleCard::Me->Id(), 1);
    EXPECT_EQ(run.useCardIds, CardSetData::GetNowUse()->cardId);
    EXPECT_EQ(HunHuoManager::count, HunHuoManager::max - 5);

    RunFlow::ReportAndLeave(RunFlow::Over::Won);
    game.WaitFor("解锁新卡牌");
    game.Wait(0.5);
    game.TapAt({0, -600});
    game.WaitFor("ChapterSelectWindow");
    game.Wait(0.8);
    game.Picture("roads-unlocking");
    game.Wait(2);
    game.Picture("roads-unlocked");
    game.Tap("rewardObj");
    TakeRewards(game);
    EXPECT_FALSE(game.Shows("rewardObj"));
    for (const auto& [boss, hint] : {std::pair{"boss1", "已领取"}, {"boss2", "第一次击败首领后即可领取"}}) {
        game.Tap(boss);
        game.Tap("首胜奖励");
        game.WaitFor(hint);
        game.Wait(0.5);
        game.Picture(std::string("roads-reward-") + boss);
        game.TapAt({0, 600});
        game.WaitUntilGone(hint);
    }

    game.Restart();
    game.WaitFor("开始游戏");
    game.Tap("开始游戏");
    game.WaitFor("lobby");
    game.Wait(0.5);
    GoToChapters(game);
    EXPECT_TRUE(game.Shows("已击败1/6"));
    EXPECT_TRUE(game.Shows("紫色沼泽"));
    EXPECT_FALSE(game.Shows("rewardObj"));
}

// Who has come far finds all bosses on their path, each under its name.
TEST(Roads, EveryChapterShowsItsBosses) {
    Game game;
    Arrive(game);
    for (const ChapterInfoCfg* chapter : ChapterCfgManager::AllChapter()) {
        const auto record = ChapterData::Instance->GetUserChapter(chapter->chapterId);
        record->unlockMode = LevelDifficultyMode::Normal;
        record->unlockNodeNo = static_cast<int>(chapter->nodes.size());
    }
    ChapterData::Instance->SetLastChapter(1);
    GoToChapters(game);
    for (const ChapterInfoCfg* chapter : ChapterCfgManager::AllChapter()) {
        if (chapter->chapterId > 1) game.Tap("next");
        game.WaitFor(chapter->name);
        game.Wait(1);
        game.WaitUntilGone("bookFallEffect");
        game.Picture("roads-chapter-" + std::to_string(chapter->chapterId));
        EXPECT_GE(chapter->nodes.size(), 6u);
        for (const ChapterNodeVo& node : chapter->nodes) {
            game.Tap("boss" + std::to_string(node.no));
            game.WaitFor(node.nodeName);
        }
    }
}

TEST(Roads, RolesTurnAndTellWhatTheyLack) {
    Game game;
    Arrive(game);
    GoToChapters(game);
    game.Tap("出发");
    game.WaitFor("roleSelect");
    game.Wait(1);
    game.Tap("升级");
    game.Wait(1);
    game.Picture("roads-upgrade");
    EXPECT_FALSE(game.Shows("西蒙娜碎片")) << "this level needs none";
    // The answer to an upgrade may be lost: then the next data tell of it.
    UserRoleData::GetUserRoleData(1)->lv = 2;
    EM::Send(UserRolesChanged{});
    game.Wait(0.1);
    EXPECT_TRUE(game.Read("lvAndProText").starts_with("LV.2"));
    game.Tap("closeBtn");
    game.Wait(0.7);

    const auto centre = [&] { return game.Find("roleViewContent").Get<RoleViewContent>()->NowRole().id; };
    game.TapAt({0, 250});  // moves nothing and blocks nothing
    game.Wait(0.2);
    game.Swipe({100, 100}, {-150, 100});
    game.Wait(0.1);
    game.Picture("roads-turning");
    game.Wait(0.6);
    EXPECT_EQ(centre(), 2);
    EXPECT_TRUE(game.Shows("解锁"));
    EXPECT_FALSE(game.Shows("开始"));
    game.Swipe({100, 100}, {90, 100});  // too little
    game.Wait(0.6);
    EXPECT_EQ(centre(), 2);
    for (int role = 3; role <= 5; ++role) {
        game.Tap("nextBtn");
        game.Wait(0.6);
        EXPECT_EQ(centre(), role);
    }
    EXPECT_FALSE(game.Shows("nextBtn"));
    game.Swipe({0, 100}, {-300, 100});
    game.Wait(0.6);
    EXPECT_EQ(centre(), 5);
}

TEST(Roads, CardsAndRolesRiseOnceAlsoWhenTheAnswerWasLost) {
    const ChangedRules rules([](engine::Json& changed) {
        for (const char* goods : {"2", "10", "14", "107"}) changed["newPlayer"]["goods"][goods] = 999;
    });
    Game game;
    Arrive(game);
    game.Tap("卡组");
    game.WaitFor("CardGroupWindow");
    game.Wait(0.5);
    game.Tap("group1");
    game.WaitFor("CardGroupEditWindow");
    game.Wait(0.8);
    game.Tap("短剑");
    game.Wait(0.8);
    const auto level = [] { return UserCardsData::GetUserCardLv(7); };
    game.TapWithoutAnswer("强化", "cardUpgrade");
    game.WaitUntil([&] { return level() == 2; }, "the next data");
    game.Wait(0.3);
    game.Picture("roads-card-upgraded");
    game.WaitFor("强化");
    EXPECT_EQ(level(), 2);
    game.Tap("强化");
    game.WaitUntil([&] { return level() == 3; }, "the next level");
    game.WaitFor("强化");
    game.Tap("closeButton");
    game.WaitUntilGone("UpgradeConfirm");
    game.Tap("back");
    game.Wait(1);
    game.Back();
    game.WaitFor("征途");
    game.Wait(1);

    GoToChapters(game);
    game.Tap("出发");
    game.WaitFor("roleSelect");
    game.Wait(1);
    game.Tap("升级");
    game.Wait(1);
    game.TapWithoutAnswer("upgradeBtn", "roleUpgrade");
    game.WaitFor("effect1");
    game.Wait(0.6);
    game.Picture("roads-upgraded");
    game.WaitUntilGone("effect1");
    EXPECT_TRUE(game.Read("lvAndProText").starts_with("LV.2"));
}
