#include <gmock/gmock.h>

#include "game/board/RunScreen.h"
#include "game/board/UserGameInfoManager.h"
#include "game/framework/base/EM.h"
#include "game/rules/cards/BaseData.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "tests/rules/RunFixture.h"

namespace duskvale {
namespace {

struct NotedPanel : UserGameInfoPanel {
    void Init(const RolePtr&) override {}
    void SetHp(const RoleHpChangeData& change) override { hp += change.changeVal; }
    void SetMaxHp(const RoleMaxHpChangeData&) override {}
    void SetHc(const HandCardChangeData&) override { ++hands; }
    void SetDoll(const RoleDollChangeData&) override {}
    int hp = 0, hands = 0;
};

struct Screen : RunScreen {
    Screen() { Now = this; }
    UserGameInfoPanel* Foot() override { return &foot; }
    UserGameInfoPanel* Competitor() override { return hasCompetitor ? &competitor : nullptr; }
    NotedPanel foot, competitor;
    bool hasCompetitor = true;
};

TEST(UserGameInfoManager, BringsEachRolesEventsToItsPanelOnce) {
    RunWorld world;
    Screen screen;
    UserGameInfoManager::Init();
    UserGameInfoManager::Init();
    const RolePtr me = CardFactory::CreateRole(1), other = CardFactory::CreateRole(2);
    // An undone step puts another object in the local role's place.
    const RolePtr again = CardFactory::CreateRole(1);
    me->dataId = again->dataId = 1;
    other->dataId = 2;
    RoleCard::Me = me;

    EM::Send(RoleHpChangeData{nullptr, nullptr, again, -3});
    EXPECT_EQ(screen.foot.hp, -3);
    EXPECT_EQ(screen.foot.role, again);
    EM::Send(HandCardChangeData{other, nullptr, true});
    EXPECT_EQ(screen.competitor.hands, 1);
    EXPECT_EQ(screen.foot.hands, 0);

    EM::Send(RoleHpChangeData{nullptr, nullptr, nullptr, -3});
    screen.hasCompetitor = false;
    EM::Send(RoleHpChangeData{nullptr, nullptr, other, -3});
    EXPECT_EQ(screen.foot.hp, -3);
    EXPECT_EQ(screen.competitor.hp, 0);
}

}  // namespace
}  // namespace duskvale
