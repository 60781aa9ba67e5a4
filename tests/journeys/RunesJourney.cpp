#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/stores/UserFuWenData.h"
#include "game/framework/window/UIM.h"
#include "game/net/RequestNumbers.h"
#include "game/protocol/Requests.h"
#include "game/ui/runes/FuWenInfo.h"
#include "tests/journeys/Rewards.h"
#include "tests/journeys/RunPlayer.h"

using namespace duskvale;

namespace {

void GoToRole(Game& game) {
    game.Tap("出发");
    game.WaitFor("roleSelect");
    game.Wait(1);
}

// Takes the first rune of the list.
void OpenRune(Game& game) {
    game.Tap("rune1");
    game.WaitFor("FuwenPanel");
    game.Wait(0.6);
    game.Tap("fuWenCell");
    game.WaitFor("拥有: 1");
    game.Wait(0.5);
}

// A worn rune tells about itself for as long as the finger rests on it.
void HoldRune(Game& game) {
    using engine::Input;
    Input& input = game.engine().input();
    const engine::Vec2 place = game.ToScreen(game.Find("rune1").worldPosition());
    input.Post({Input::Kind::Down, place});
    game.WaitFor("fuwenEquip", 1);
    game.Picture("runes-held");
    EXPECT_TRUE(game.Shows("贪婪"));
    input.Post({Input::Kind::Up, place});
    game.WaitUntilGone("fuwenEquip", 0.1);
    game.Wait(0.5);
    EXPECT_FALSE(game.Shows("FuwenPanel")) << "it was no tap";
}

// As if the first node had been won.
void WinRune(Game& game) {
    RunPlayer player(game);
    player.Start();
    RunFlow::ReportAndLeave(RunFlow::Over::Won);
    game.WaitFor("解锁新卡牌");
    game.Wait(0.5);
    game.TapAt({0, -600});
    game.WaitFor("ChapterSelectWindow");
    game.Wait(3);
    game.Tap("rewardObj");
    TakeRewards(game, "runes-won");
}

// Plays until the rune's banner shows.
void FeelRune(Game& game) {
    RunPlayer player(game);
    player.Start(3);
    while (!game.Shows("贪婪")) {
        ASSERT_TRUE(player.Turn()) << "the rune never acts";
        for (int frames = 0; frames < 60 && !game.Shows("贪婪"); ++frames) game.Wait(1.0 / 60);
    }
    game.Wait(0.3);
    game.Picture("runes-banner");
    player.WaitForTurn();
    RunFlow::ReportAndLeave(RunFlow::Over::Quit);
    game.WaitFor("出发");
    game.Wait(1);
}

}  // namespace

TEST(Runes, AreWornRaisedFeltInARunAndTakenApart) {
    Game game;
    Arrive(game);
    WinRune(game);
    game.Wait(0.5);
    GoToRole(game);
    game.Picture("runes-slot");
    OpenRune(game);
    game.Picture("runes-info");
    game.Tap("装备");
    game.WaitFor("卸下");
    game.Tap("升星");
    game.WaitFor("符文升星");
    game.Wait(0.6);
    game.Picture("runes-upgrade");
    // The answer gets lost. The next data tell of the star, and another tap would mean the next one.
    game.TapWithoutAnswer("upgradeBtn", "fuWenUpgrade");
    game.WaitUntilGone("noProperties");
    game.Wait(0.5);
    game.Picture("runes-star");
    game.Wait(1.5);
    const auto rune = UserFuWenData::Instance->items.begin()->second;
    EXPECT_EQ(rune->star, 1);
    EXPECT_FALSE(RequestNumbers::Find(Requests::FuWenUpgrade::at, WriteRequest(Requests::FuWenUpgrade{rune->itemId})));
    EXPECT_EQ(rune->rid, 1);
    EXPECT_EQ(rune->property.size(), 1u);
    EXPECT_FALSE(game.Shows("noProperties")) << "the window shows the new star";
    game.TapAt({0, 620});
    game.Wait(0.6);
    game.Picture("runes-list");
    game.Tap("closeBtn");
    game.Wait(0.6);
    game.Picture("runes-worn");
    HoldRune(game);

    FeelRune(game);
    GoToRole(game);
    OpenRune(game);
    game.Tap("卸下");
    game.WaitFor("装备");
    game.TapAt({0, 620});
    game.Wait(0.6);
    // Another one, which the server doesn't know: it would refuse to take this one apart, too.
    UserRuneVo other;
    other.id = rune->itemId + 1;
    other.type = 2;
    UserFuWenData::Update({other}, {}, 0);
    game.Tap("符文回收");
    game.Wait(0.5);
    game.Tap("fuWenCell");
    game.Wait(0.5);
    game.Picture("runes-choose");
    const int dust = UserGoodsData::GetGoodsNum(GoodsManager::FuWenExp);
    game.Tap("回收");
    game.WaitFor("获得奖励");
    game.Wait(0.5);
    game.Picture("runes-dust");
    EXPECT_FALSE(UserFuWenData::Instance->items.contains(rune->itemId));
    EXPECT_EQ(UserGoodsData::GetGoodsNum(GoodsManager::FuWenExp), dust + 20) << "for its quality, and for its star";
}

TEST(Runes, WholeQualitiesAreTakenApartButForWhatIsWorn) {
    Game game;
    Arrive(game);
    game.Tap("征途");
    game.WaitFor("ChapterSelectWindow");
    game.Wait(1);
    // As a long road would have brought them.
    std::vector<UserRuneVo> runes;
    for (int id = 1; id <= 45; ++id) {
        UserRuneVo rune;
        rune.id = id;
        rune.type = 1 + id % 8;
        rune.quality = id % 5;
        rune.star = id % 4;
        for (int star = 0; star < rune.star; ++star) rune.property[1 + star] = 3 + star;
        if (id % 20 == 0) rune.roleId = id / 20;
        runes.push_back(rune);
    }
    UserFuWenData::UpdateAll(runes, 0);
    GoToRole(game);
    game.Picture("runes-bonus");
    game.Tap("rune1");
    game.WaitFor("FuwenPanel");
    game.Wait(0.8);
    game.Picture("runes-many");
    EXPECT_GE(game.Count("fuWenCell"), 36) << "the window is full of them";
    // The hero wears one of the same kind.
    UIM::Open<FuWenInfo>([](FuWenInfo& window) { window.OpenSuccess(UserFuWenData::GetRuneData(12)); });
    game.WaitFor("拥有: 6");
    game.Wait(0.5);
    game.Picture("runes-same-kind");
    EXPECT_THAT(game.Read("remark"), testing::HasSubstr("同类符文只有一枚生效"));
    UIM::Close<FuWenInfo>();
    game.Wait(0.5);
    game.Tap("一键回收");
    game.Wait(0.5);
    EXPECT_TRUE(game.Shows("回收蓝色符文(7)")) << "two of nine are worn";
    game.Tap("回收蓝色符文(7)");
    game.Tap("回收红色符文(9)");
    game.Picture("runes-fast");
    game.Tap("确定");
    game.Wait(0.5);
    game.Picture("runes-ask");
    game.Tap("取消");
    game.Wait(0.5);
    EXPECT_FALSE(game.Shows("没有找到这枚符文")) << "the server, which knows none of them, was not asked";
    game.TapAt({0, 620});
    game.Wait(0.5);
    game.Tap("符文回收");
    game.Wait(0.5);
    game.TapAt({150, 180});
    game.Wait(0.5);
    game.Picture("runes-bubble");
    EXPECT_TRUE(game.Shows("fuWenTips"));
    game.Tap("恢复");
    game.Wait(0.5);
    game.Picture("runes-kind");
}
