#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/JiYiCfgManager.h"
#include "game/data/stores/UserJiYiPartData.h"
#include "game/data/stores/UserMonsterData.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleCrystalUtils.h"
#include "game/rules/monsters/BaseMonster.h"
#include "tests/journeys/Rewards.h"
#include "tests/journeys/RunPlayer.h"

using namespace duskvale;

TEST(Books, TheBestiaryShowsWhomOneHasMet) {
    Game game;
    Arrive(game);
    UserMonsterData::Update({{1, 2}, {3, 2}, {25, 3}}, 0);
    game.Tap("图鉴");
    game.WaitFor("树桩怪");
    game.Wait(1);
    EXPECT_FALSE(game.Shows("吉香猪")) << "nobody has met it";
    const engine::MaterialPtr light = game.engine().assets().FindMaterial("shaders/materials/light");
    EXPECT_EQ(std::get<float>(light->values.at("_StencilComp")), 3) << "effects stay inside the list";
    game.TapAt({250, 0});
    game.WaitFor("还没有遇见过");
    game.Picture("book-monsters");
    game.Tap("树桩怪");
    game.Wait(0.5);
    EXPECT_TRUE(game.Shows("年轮里藏着一张坏脾气的脸。"));
    EXPECT_TRUE(game.Shows("对攻击者造成\u00A0若干\u00A0点伤害"));
    game.Picture("book-monster");
    for (const auto& [id, monster] : CardTables::AllMonsters())
        EXPECT_FALSE(MonsterManager::CreateMonster(id)->GetSkillRemark_ZH_CN().empty()) << monster.monsterName;
    game.TapAt({0, -600});
    game.Wait(0.5);
    game.Tap("首领");
    game.WaitFor("野猪人");
    game.Wait(1);
    game.Picture("book-bosses");

    game.Tap("buttonBack");
    game.WaitFor("lobby");
    RunPlayer(game).StartAgain(5);
    EXPECT_EQ(std::get<float>(light->values.at("_StencilComp")), 0);
}

TEST(Books, AFormulaThatWasFoundInARunIsRemembered) {
    Game game;
    Arrive(game);
    RunPlayer(game).Start();
    const auto combine = [](std::initializer_list<int> colors) {
        for (const int color : colors) RoleCard::Me->AddCrystal(color);
        RoleCrystalUtils::CheckFormula(RoleCard::Me);
    };
    combine({1, 2, 1});
    game.Wait(1.5);
    EXPECT_TRUE(game.Shows("获得5点护甲并获得1张武器"));
    game.Picture("book-combined");
    game.TapAt({0, 560});
    game.WaitUntilGone("crystalRemark");
    combine({0, 0, 1});
    game.WaitFor("无效配方");
    game.Restart();
    game.WaitFor("开始游戏");
    game.Tap("开始游戏");
    game.WaitFor("lobby");
    game.Wait(0.5);
    game.Tap("图鉴");
    game.WaitFor("水晶配方");
    game.Wait(0.5);
    game.Tap("水晶配方");
    game.Wait(0.6);
    EXPECT_TRUE(game.Shows("获得5点护甲并获得1张武器"));
    EXPECT_EQ(game.Count("未知配方"), 8);
    game.Picture("book-formulas");
    game.Tap("close");
    game.WaitUntilGone("CrystalBookPanel");
}

TEST(Books, FragmentsTellTheirStories) {
    Game game;
    Arrive(game);
    SendEventLogic::Ask(Requests::JiYiPartCollect{17});
    SendEventLogic::Ask(Requests::JiYiPartCollect{13});
    game.WaitUntil([] { return UserJiYiPartData::NowCount() == 2; }, "two fragments");
    EXPECT_TRUE(game.Find("jyspBtn").FindPath("hasNew")->activeSelf());
    game.Tap("记忆");
    game.WaitFor("SJPanel");
    game.Wait(0.6);
    game.Tap("part1");
    game.Wait(0.5);
    game.Picture("memories");
    constexpr int missing = 9;
    const std::string origin = "来源: " + JiYiCfgManager::GetCfg(missing)->originRemark;
    game.Tap("part2");
    game.WaitFor(origin);
    game.Wait(0.5);
    game.Picture("memories-missing");
    game.WaitUntilGone(origin);
    game.Tap("碎片来源");
    game.Wait(0.5);
    EXPECT_TRUE(game.Shows("来源: 野猪人掉落"));
    game.Picture("memories-origins");
    game.TapAt({0, -620});
    game.WaitUntilGone("JiyiOriginPanel");
    for (const char* story : {"沼泽里的裁缝", "借来的斧头", "世界的背面", "问答与炉火"}) {
        game.Tap("right");
        game.Wait(0.7);
        EXPECT_TRUE(game.Shows(story));
        game.Picture(std::string("memories-") + story);
    }
    EXPECT_FALSE(game.Shows("right"));
    // A tab leads there at once, and the arrows go on from it.
    game.Tap("故事三");
    game.WaitFor("借来的斧头");
    game.Wait(0.7);
    game.Tap("left");
    game.WaitFor("沼泽里的裁缝");
    game.Wait(0.7);
    EXPECT_TRUE(game.Find("story2").FindPath("mark")->activeSelf());
    EXPECT_FALSE(game.Find("story3").FindPath("mark")->activeSelf());

    TakeRewardsOfCollecting(game);
    game.Tap("closeBtn");
    game.WaitFor("lobby");
    game.Wait(0.5);
    EXPECT_FALSE(game.Find("jyspBtn").FindPath("hasNew")->activeSelf());
}
