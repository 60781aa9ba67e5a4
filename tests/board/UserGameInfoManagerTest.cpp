#include <gmock/gmock.h>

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

TEST(UserGameInfoManager, BringsEachRolesEventsToItsPanelOnce) {
    RunWorld world;
    NotedPanel foot, competitor;
    bool hasCompetitor = true;
    const auto panels = [&](bool isMe) { return isMe ? &foot : hasCompetitor ? &competitor : nullptr; };
    UserGameInfoManager::Init(panels);
    UserGameInfoManager::Init(panels);
    const RolePtr me = CardFactory::CreateRole(1), other = CardFactory::CreateRole(2);
    // An undone step puts another object in the local role's place.
    const RolePtr again = CardFactory::CreateRole(1);
    me->dataId = again->dataId = 1;
    other->dataId = 2;
    RoleCard::Me = me;

    EM::Send(RoleHpChangeData{nullptr, nullptr, again, -3});
    EXPECT_EQ(foot.hp, -3);
    EXPECT_EQ(foot.role, again);
    EM::Send(HandCardChangeData{other, nullptr, true});
    EXPECT_EQ(competitor.hands, 1);
    EXPECT_EQ(foot.hands, 0);

    EM::Send(RoleHpChangeData{nullptr, nullptr, nullptr, -3});
    hasCompetitor = false;
    EM::Send(RoleHpChangeData{nullptr, nullptr, other, -3});
    EXPECT_EQ(foot.hp, -3);
    EXPECT_EQ(competitor.hp, 0);
    UserGameInfoManager::Init(nullptr);
}

}  // namespace
}  // namespace duskvale
