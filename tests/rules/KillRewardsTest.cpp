/*
 * Checks what a killed monster brings, depending on who killed it, in which mode, and whether its
 * soul is already known. Open starts a run and Kill lets one monster die by the given killer. The
 * recorder outlives each run, so the list of souls keeps growing when a test closes one run and
 * opens another.
 */
#include <gmock/gmock.h>

#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/TurnFlow.h"
#include "tests/rules/RunFixture.h"

namespace duskvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class KillRewardsTest : public testing::Test {
  protected:
    ~KillRewardsTest() override { TurnFlow::Close(); }
    void Open(GameMode mode, int chapter = 1, const std::set<int>& souls = {}) {
        GameStartResult start = RunWorld::Start(3, 1, mode);
        start.player.souls = souls;
        start.chapter = chapter;
        GameLogic::StartNewGame(start);
        TurnFlow::Open();
        // Set after the run has started, since each start brings its own role; with 1 the soul
        // does not depend on luck.
        RoleCard::Me->soulPro = 1;
    }
    // How often its value it brings as experience.
    static int Kill(const CardPtr& killer) {
        // Experience adds up over the run, so the difference is taken and divided by the monster's
        // base value: 1 is the full reward, 0 none.
        const int before = BaseMapData::Instance->exp;
        const MonsterPtr monster = CardFactory::CreateMonster(9, 1);
        monster->Die({killer, -1});
        return (BaseMapData::Instance->exp - before) / monster->GetBaseVal();
    }

    RunWorld world;
    // Refers into world, which must therefore be declared first.
    std::vector<int>& souls = world.reports.souls;
};

TEST_F(KillRewardsTest, AKillBringsExperienceAndASoulThatIsNotOwnedYet) {
    Open(GameMode::Level);
    EXPECT_EQ(Kill(RoleCard::Me), 1);
    EXPECT_THAT(souls, ElementsAre(9));
    EXPECT_EQ(Kill(RoleCard::Me), 1);
    EXPECT_EQ(souls.size(), 1u) << "found in this run";
    TurnFlow::Close();
    Open(GameMode::Level, 1, {9});
    EXPECT_EQ(Kill(RoleCard::Me), 1);
    EXPECT_EQ(souls.size(), 1u) << "owned before";
}

TEST_F(KillRewardsTest, NothingForOthersKillsNorWhereItDoesNotCount) {
    Open(GameMode::Level);
    EXPECT_EQ(Kill(CardFactory::CreateMonster(3, 1)), 0);
    EXPECT_EQ(Kill(nullptr), 0);
    TurnFlow::Close();
    Open(GameMode::PvP);
    EXPECT_EQ(Kill(RoleCard::Me), 0);
    EXPECT_THAT(souls, IsEmpty());
}

}  // namespace
}  // namespace duskvale
