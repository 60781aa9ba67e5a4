/*
 * Checks what a finger on the board does: dragging the role, striking with a weapon and tapping
 * cards to choose them. Each test starts with the role in the upper left corner among three weak
 * monsters, so it is known which ways are open. Input goes through the BoardStage, and the results
 * are read from the rules, from the picture's distance to its cell, or from the token of a choice.
 * Between two gestures the board must be ready again, hence the many waits.
 */
#include <gmock/gmock.h>

#include "game/rules/border/Board.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/monsters/BaseMonster.h"
#include "tests/board/BoardStage.h"

namespace duskvale {
namespace {

using engine::Vec2;
using testing::ElementsAre;
using testing::IsEmpty;

class GestureTest : public testing::Test {
  protected:
    GestureTest() { Open(); }
    // The role in the upper left corner, among weak monsters, with much health.
    void Open() {
        stage.Open(RunWorld::Start(5, 3));
        EXPECT_TRUE(stage.WaitForTurn());
        const CardPtr corner = duskvale::Run().GetBaseData(Cell{0, 0});
        if (corner != RoleCard::Me) duskvale::Run().ExchangeCard(corner, RoleCard::Me);
        for (Cell cell : {Cell{0, 1}, Cell{1, 0}, Cell{1, 1}}) {
            // The cell may be empty. Then there is nothing to replace, and the monster is added
            // instead.
            const CardPtr old = duskvale::Run().GetBaseData(cell, true);
            const MonsterPtr monster = CardFactory::CreateMonster(1, 1);
            old ? void(duskvale::Run().ReplaceCard(old, monster)) : void(duskvale::Run().AddCard(monster, cell));
        }
        // The cards were moved behind the board's back. The new version number makes it catch up,
        // which the next line waits for.
        ++duskvale::Run().version;
        EXPECT_TRUE(stage.WaitUntil([] { return Board().IsUpToDate(); }));
        EXPECT_TRUE(stage.WaitForTurn());
    }
    // How far the role's picture is from its cell.
    static float Strayed() { return (BoardStage::Me().LocalPos() - SceneBaseCard::Grid2Screen(Cell{0, 0})).Length(); }
    static bool HasMoved() { return RoleCard::Me->Pos() != Cell{0, 0}; }

    BoardStage stage;
};

TEST_F(GestureTest, TheRoleFollowsTheFingerInTheSameFrame) {
    const Vec2 at = stage.Pull(MoveDir::Right, 50);
    const Vec2 before = BoardStage::Me().WorldPos();
    // MoveTo runs a single frame, so a picture that glides after the finger would fall short of
    // the 30.
    stage.MoveTo(at + Vec2{30, 0});
    EXPECT_NEAR(BoardStage::Me().WorldPos().x - before.x, 30, 1);
    stage.Up(at + Vec2{30, 0});
}

TEST_F(GestureTest, AHalfWayIsEnoughAndAQuickOneLess) {
    // Canvas units per unit of the board. Subtracting the transformed origin leaves the scale
    // without the board's position.
    const float scale = BoardStage::Me().object()->parent()->worldTransform().Apply({1, 0}).x -
                        BoardStage::Me().object()->parent()->worldTransform().Apply({0, 0}).x;
    const struct {
        float way;  // of the board
        double seconds;
        bool moves;
    } cases[] = {{70, 0.5, false}, {30, 0, false}, {45, 0, true}, {84, 0.5, true}};
    for (const auto& each : cases) {
        const Vec2 end = stage.Pull(MoveDir::Right, each.way * scale);
        // The finger rests here before it lifts, which makes a drag slow. With 0 seconds the whole
        // gesture takes only the six frames of its events.
        stage.Wait(each.seconds);
        stage.Up(end);
        stage.Wait(0.3);
        EXPECT_EQ(HasMoved(), each.moves) << each.way;
        if (HasMoved()) break;
        EXPECT_LT(Strayed(), 0.1f) << "the role is back on its cell";
    }
    EXPECT_TRUE(stage.WaitForTurn());
}

TEST_F(GestureTest, AClosedWayGivesOnlyALittle) {
    const Vec2 end = stage.Pull(MoveDir::Left, 150);
    // Left of the corner there is no cell. The finger is 150 + 6 = 156 from the role, and the
    // picture yields a sixth of that, 26.
    EXPECT_NEAR(Strayed(), 156 / 6.0f, 1);
    stage.Up(end);
    EXPECT_TRUE(stage.WaitForTurn());
    EXPECT_FALSE(HasMoved());
}

TEST_F(GestureTest, AnArmedRoleStrikesFromItsPlace) {
    const MonsterPtr target = CardFactory::CreateMonster(1, 5);
    duskvale::Run().ReplaceCard(duskvale::Run().GetBaseData(Cell{0, 1}), target);
    // The view is set along with the data, so the target is on the board without a refresh.
    Board().SetData(Board().GetCellView({0, 1}), target);
    RoleCard::Me->SetWeapon(std::dynamic_pointer_cast<BaseWeapon>(CardFactory::CreateCard(7, 1)));
    const int before = target->GetFinalVal();
    // A pull of 14 is enough to strike, and the picture does not follow the finger.
    const Vec2 end = stage.Pull(MoveDir::Right, 14);
    EXPECT_LT(Strayed(), 0.1f);
    stage.Up(end);
    EXPECT_TRUE(stage.WaitForTurn());
    EXPECT_LT(target->GetFinalVal(), before);
    EXPECT_FALSE(HasMoved());
}

TEST_F(GestureTest, APressOnABusyBoardCountsForNothing) {
    MovieHold hold = Board().HoldMovie();
    const Vec2 end = stage.Pull(MoveDir::Right, 60);
    // The board is free again while the finger is still down. The press began on a busy board, so
    // it stays without effect until the finger lifts.
    hold.Release();
    stage.MoveTo(end + Vec2{60, 0});
    EXPECT_LT(Strayed(), 0.1f);
    stage.Up(end + Vec2{60, 0});
    stage.Wait(0.5);
    EXPECT_FALSE(HasMoved());
    // A new press works as usual, so nothing is left over from the ignored one.
    stage.Drag(MoveDir::Right);
    stage.Wait(0.5);
    EXPECT_TRUE(HasMoved());
}

// Breaks whatever a role steps onto.
struct BrokenFilter : ICardEatFilter {
    int Order() const override { return -1000; }
    bool DoFilter(const CardPtr&, const CardPtr&) override { throw std::runtime_error("broken card"); }
};

TEST_F(GestureTest, ABrokenCardDoesNotLockTheBoard) {
    GameLogic::cardEatFilters.AddRegular(std::make_shared<BrokenFilter>());
    for (MoveDir dir : {MoveDir::Right, MoveDir::Left}) {
        stage.Drag(dir);
        // The exception must not leave the turn open: after each drag the board has to accept
        // input again.
        ASSERT_TRUE(stage.WaitForTurn());
    }
    // The error is recorded, not swallowed.
    EXPECT_FALSE(stage.world.errors.empty());
}

TEST_F(GestureTest, AMoveOfAnEndedRunDoesNothingInTheNext) {
    stage.Drag(MoveDir::Right);
    EXPECT_TRUE(Board().MoviePlaying());
    stage.Close();
    Open();
    // Counted after the new run is open, so a step that the old move still took would show.
    const int steps = duskvale::Run().GetStep();
    stage.Wait(1);
    EXPECT_EQ(duskvale::Run().GetStep(), steps);
    EXPECT_FALSE(Board().MoviePlaying());
    EXPECT_FALSE(HasMoved());
}

// Adds a choice among the three monsters around the role. The token in pick ends when the choice
// is settled.
class SelectTest : public GestureTest {
  protected:
    // What has been picked, once that is decided.
    void Ask(int count) {
        std::vector<CardPtr> cards;
        for (Cell cell : {Cell{0, 1}, Cell{1, 0}, Cell{1, 1}}) cards.push_back(duskvale::Run().GetBaseData(cell));
        pick = Board().GetTargets(RoleCard::Me, cards, count, 0);
    }
    std::vector<Cell> Picked() const {
        std::vector<Cell> cells;
        for (const ViewPtr& view : *pick.views) cells.push_back(view->gridPos);
        return cells;
    }
    Pick pick;
};

TEST_F(SelectTest, TapsPickAndPutBack) {
    Ask(2);
    stage.Tap({0, 1});
    stage.Tap({3, 3});  // no candidate
    // The second tap on the same card puts it back, so nothing is picked at this point.
    stage.Tap({0, 1});
    stage.Tap({1, 1});
    // While a choice is open a drag moves nobody and settles nothing.
    stage.Drag(MoveDir::Right);
    EXPECT_FALSE(HasMoved());
    EXPECT_FALSE(pick.cd.IsFinished());
    stage.Tap({1, 0});
    EXPECT_FALSE(pick.cd.IsFinished()) << "the choice is shown for a moment";
    // Two cards are picked already, so this tap comes too late. The result keeps the order of the
    // taps.
    stage.Tap({0, 1});
    stage.Wait(0.5);
    EXPECT_TRUE(pick.cd.IsFinished());
    EXPECT_THAT(Picked(), ElementsAre(Cell{1, 1}, Cell{1, 0}));
    EXPECT_TRUE(stage.WaitForTurn());
}

TEST_F(SelectTest, EndsWithTheLastCandidateOrWithoutAny) {
    // Nine are asked for but only three can be had, so the third tap settles it.
    Ask(9);
    for (Cell cell : {Cell{0, 1}, Cell{1, 0}, Cell{1, 1}}) stage.Tap(cell);
    stage.Wait(0.5);
    EXPECT_EQ(Picked().size(), 3u);
    pick = Board().GetTargets(RoleCard::Me, std::vector<CardPtr>(), 1, 0);
    EXPECT_TRUE(pick.cd.IsFinished());
    EXPECT_TRUE(stage.WaitForTurn());
}

TEST_F(SelectTest, ACancelledChoiceIsEmptyAndDisturbsNoLaterOne) {
    Ask(1);
    stage.Tap({0, 1});
    // Cancelled in the moment when the settled choice is still being shown.
    SceneMap::Cards()->select().CancelSelect();
    EXPECT_TRUE(pick.cd.IsFinished());
    EXPECT_THAT(Picked(), IsEmpty());
    Ask(1);
    // Long enough for the end of the first choice to come due, which must not settle the second.
    stage.Wait(0.5);
    EXPECT_FALSE(pick.cd.IsFinished());
    stage.Tap({1, 1});
    stage.Wait(0.5);
    EXPECT_THAT(Picked(), ElementsAre(Cell{1, 1}));
}

}  // namespace
}  // namespace duskvale
