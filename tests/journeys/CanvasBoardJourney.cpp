#include <gtest/gtest.h>

#include "game/board/CardsPanel.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/ui/AllWindows.h"
#include "tests/journeys/RunPlayer.h"

using namespace duskvale;

// The board that lies in the run's window, in place of the scene's.
class CanvasBoard : public testing::Test {
  protected:
    struct Setting {
        Setting() { UIConfigs::canvasBoard = true; }
        ~Setting() { UIConfigs::canvasBoard = false; }
    } setting;
    Game game;
    RunPlayer player{game, 5};

    CanvasBoard() {
        Arrive(game);
        player.StartAgain(5);
    }
    static Cell Me() { return RoleCard::Me->Pos(); }
    // A way that the run allows, or one that it refuses.
    static MoveDir Way(bool isOpen) {
        for (MoveDir dir : {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left})
            if ((BaseMapData::Instance->CheckMove(*RoleCard::Me, dir) != nullptr) == isOpen) return dir;
        return MoveDir::None;
    }
};

TEST_F(CanvasBoard, PlaysALevel) {
    ASSERT_NE(dynamic_cast<CardsPanel*>(SceneMap::Cards()), nullptr);
    game.Picture("canvas-board");
    while (player.Run().mapLevel < 3) {
        game.Wait(0.5);
        const int steps = player.Run().GetStep();
        ASSERT_TRUE(player.Turn());
        ASSERT_TRUE(player.WaitForTurn());
        EXPECT_GT(player.Run().GetStep(), steps);
    }
    game.Picture("canvas-board-later");
    // The next run has a board again.
    RunFlow::LeaveWithoutResult();
    game.WaitFor("lobby");
    player.StartAgain(6);
    ASSERT_TRUE(player.Turn());
    EXPECT_TRUE(player.WaitForTurn());
}

TEST_F(CanvasBoard, TheRoleFollowsAtItsOwnPaceAndGoesOnlyAfterHalfTheWay) {
    const MoveDir dir = Way(true);
    const engine::Vec2 home = RunPlayer::RolePlace();
    const Cell start = Me(), next = CardUtils::MoveToNext(start, dir);
    const engine::Vec2 way = RunPlayer::PlaceOf(next) - home;
    engine::Input& input = game.engine().input();
    const auto post = [&](engine::Input::Kind kind, float part) {
        input.Post({kind, game.ToScreen(home + way * part)});
        game.Wait(1.0 / 60);
    };
    const auto pulled = [&] { return (RunPlayer::RolePlace() - home).Length() / way.Length(); };
    for (float end : {0.45f, 0.7f}) {
        post(engine::Input::Kind::Down, 0);
        game.Wait(0.1);
        post(engine::Input::Kind::Move, end);
        EXPECT_NEAR(pulled(), 0.1f, 0.01f) << "however fast the finger is";
        // The finger goes on in small steps, and the role catches up no more than they are long.
        for (float part = end; part > 0.1f; part -= 0.05f) post(engine::Input::Kind::Move, part);
        post(engine::Input::Kind::Up, 0.1f);
        game.Wait(0.5);
        EXPECT_EQ(Me(), start);
        EXPECT_LT(pulled(), 0.01f);
    }
    for (float end : {0.4f, 0.7f}) {
        post(engine::Input::Kind::Down, 0);
        game.Wait(0.1);
        for (float part = 0; part < end; part += 0.05f) post(engine::Input::Kind::Move, part + 0.05f);
        game.Wait(0.3);
        post(engine::Input::Kind::Up, end);
        game.Wait(0.5);
        EXPECT_EQ(Me() != start, end > 0.5f);
    }
}

TEST_F(CanvasBoard, AnArrowGrowsBeforeAnArmedRoleStrikes) {
    const MoveDir dir = Way(true);
    const Cell at = CardUtils::MoveToNext(Me(), dir);
    const MonsterPtr target = CardFactory::CreateMonster(1, 9);
    player.Run().ReplaceCard(player.Run().GetBaseData(at, true), target);
    ++player.Run().version;
    ASSERT_TRUE(player.WaitForTurn());
    RoleCard::Me->SetWeapon(std::dynamic_pointer_cast<BaseWeapon>(CardFactory::CreateCard(7, 1)));
    const int before = target->GetFinalVal();
    const engine::Vec2 home = RunPlayer::RolePlace(), way = RunPlayer::PlaceOf(at) - home;
    engine::Input& input = game.engine().input();
    input.Post({engine::Input::Kind::Down, game.ToScreen(home)});
    game.Wait(0.1);
    for (int i = 1; i <= 10; ++i) {
        input.Post({engine::Input::Kind::Move, game.ToScreen(home + way * (0.05f * static_cast<float>(i)))});
        game.Wait(1.0 / 60);
    }
    EXPECT_TRUE(game.Shows("atkArrow"));
    game.Picture("canvas-board-aim");
    input.Post({engine::Input::Kind::Up, game.ToScreen(home + way * 0.5f)});
    game.Wait(0.1);
    ASSERT_TRUE(player.WaitForTurn());
    EXPECT_LT(target->GetFinalVal(), before);
    EXPECT_FALSE(game.Shows("atkArrow"));
}

TEST_F(CanvasBoard, TargetsAreChosenInBoxes) {
    const std::vector<Cell> places = {{2, 0}, {2, 1}, {2, 2}, {2, 3}};
    const Pick pick = Board().GetTargets(RoleCard::Me, places, 3, 0);
    game.TapAt(RunPlayer::PlaceOf({2, 1}));
    game.TapAt(RunPlayer::PlaceOf({2, 2}));
    game.Wait(0.5);
    game.Picture("canvas-board-choose");
    game.TapAt(RunPlayer::PlaceOf({2, 1}));
    game.Tap("confirmButton");
    game.WaitFor("还可以选择更多目标，确认释放？");
    game.Wait(0.5);
    game.Tap("取消");
    game.Wait(0.5);
    EXPECT_FALSE(pick.cd.IsFinished());
    game.Tap("confirmButton");
    game.Wait(0.5);
    game.Tap("确定");
    game.WaitUntil([&] { return pick.cd.IsFinished(); }, "the choice is made");
    ASSERT_EQ(pick.views->size(), 1u);
    EXPECT_EQ(pick.views->front()->gridPos, (Cell{2, 2}));
    EXPECT_TRUE(player.WaitForTurn());
}
