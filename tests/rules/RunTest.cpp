/*
 * Plays runs on the shipped content and checks the rules that span a whole turn: moves, death and
 * revival, the change of levels, bosses, undoing steps and the bookkeeping of deck and marks. Most
 * tests start a run, clear the board around the role with Empty, place the few cards that matter
 * and then move. Work that the game spreads over frames is driven by hand with FM::Update and
 * TurnFlow::Idle, so the order of these calls is part of what is tested. SimulatedRun::State sums
 * up a run for comparison, and SimulatedRun::Fault is empty as long as the run is consistent. A
 * test that starts several runs closes each before the next.
 */
#include <gmock/gmock.h>

#include "game/rules/border/RunScreen.h"
#include "game/rules/match/Referee.h"
#include "game/rules/run/DeckQueue.h"
#include "game/rules/run/Quiz.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/RunStore.h"
#include "game/rules/run/TurnTempData.h"
#include "game/rules/tags/TagIds.h"
#include "tests/rules/BoardFixture.h"
#include "tests/rules/SimulatedRun.h"

namespace duskvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// One of the cards in the deck of RunWorld::Start as well.
constexpr int Carrot = 17;

using RunTest = BoardTest;

// Seed 5 is played twice and must give equal states; seed 6 shows that the state does depend on
// the seed. The 16 entries are the full board of four by four cells, the role's included.
TEST_F(RunTest, TheSameSeedDealsTheSameBoard) {
    std::vector<std::uint64_t> states;
    for (int seed : {5, 5, 6}) {
        Start(RunWorld::Start(seed));
        states.push_back(SimulatedRun::State());
        EXPECT_EQ(Run().GetBaseData().size(), 16u);
        EXPECT_EQ(SimulatedRun::Fault(), "");
        TurnFlow::Close();
    }
    EXPECT_EQ(states[0], states[1]);
    EXPECT_NE(states[0], states[2]);
}

// The fight costs the monster's value: 20 - 4 = 16. The monster in the far corner is not touched
// and is the one still counted at the end.
TEST_F(RunTest, AMoveFightsTakesATurnAndLeavesTheCellEmpty) {
    Start();
    Empty({1, 1});
    Monster({1, 2}, 4);
    Monster({3, 3}, 1);
    const int steps = Me()->StepLeft();
    Move(MoveDir::Right);
    EXPECT_EQ(Me()->Pos(), (Cell{1, 2}));
    EXPECT_EQ(Me()->nowHp, 16);
    EXPECT_EQ(Me()->StepLeft(), steps - 1);
    EXPECT_EQ(Run().stepCount, 1);
    EXPECT_EQ(Run().GetBaseData({1, 1}, true), nullptr);
    EXPECT_EQ(Run().GetMonsters().size(), 1u);
}

// The value of 50 exceeds the 20 health of the role, so the move fails: the role is back on {1, 1}
// and the killer keeps its cell.
TEST_F(RunTest, ARoleThatDiesOnACardIsPutBackAndMayBeRevivedOnce) {
    Start();
    Empty({1, 1});
    const MonsterPtr killer = Monster({0, 1}, 50);
    Move(MoveDir::Up);
    EXPECT_EQ(Run().gameStatus, GameStatus::Die);
    EXPECT_EQ(gameOvers, 1);
    EXPECT_EQ(Run().GetBaseData({1, 1}, true), Me());
    EXPECT_EQ(Run().GetBaseData({0, 1}), killer);

    EXPECT_TRUE(Run().CanRevive());
    // The grant arrives as an event and is carried out by the update and the idle step after it.
    // The role returns with its full 20 health, and the one revival is spent.
    EM::Send(ReviveGranted{});
    FM::Update();
    TurnFlow::Idle();
    EXPECT_EQ(Me()->nowHp, 20);
    EXPECT_FALSE(Run().CanRevive());
    EXPECT_TRUE(TurnFlow::CanOperate());
}

// The monster splits in two when it dies, and each half needs a cell. The cell of the dead role
// lies right beside it and would be the first to be taken if it counted as empty.
TEST_F(RunTest, NobodyTakesThePlaceOfAFallenRole) {
    Start();
    Empty({0, 0});
    const MonsterPtr slime = Monster({0, 1}, 4, 8);
    Me()->ValChange({slime, -99, slime, ChangeType::Soul});
    ASSERT_TRUE(Me()->isDead);
    EXPECT_THAT(Run().GetEmptyPos(), testing::Not(testing::Contains(Cell{0, 0})));
    // The loss of 4 is the whole value of the monster.
    slime->Die({slime, -4, slime});
    EXPECT_EQ(Run().GetBaseData({0, 0}, true), Me());
    EXPECT_EQ(Run().GetMonsters().size(), 2u) << "both halves have found another";
}

// What acts after a deadly tag must not leave a role that plays on, though it counts as dead.
TEST_F(RunTest, ARoleThatDiesOfATagIsLost) {
    // Each of the two tags is added after the poison and could still change the health once the
    // poison has killed.
    for (const std::string& late : {TagIds::HuiFu, TagIds::ShiJianJiaoNang}) {
        gameOvers = 0;
        Start();
        Empty({1, 1});
        Monster({3, 3}, 1);
        Put(CardFactory::CreateCard(CardIds::HuBi), {1, 2});
        Me()->AddTag(TagIds::ZhongDu, 3, true, {5});
        Me()->AddTag(late, 1, true, {2});
        // The poison takes 5 from 3, which ends at 0 and not below. If the later tag still gave
        // its 2, the role would stand there with health although the run is lost.
        Me()->nowHp = 3;
        Move(MoveDir::Right);
        EXPECT_EQ(Me()->nowHp, 0) << late;
        EXPECT_EQ(Run().gameStatus, GameStatus::Die) << late;
        TurnFlow::Close();
    }
}

TEST_F(RunTest, ARoleWithoutAWayHasLost) {
    Start();
    Empty({0, 0});
    // The only card is beaten by the move itself, which leaves nothing on the board to go on to.
    Monster({0, 1}, 1);
    Move(MoveDir::Right);
    EXPECT_EQ(Run().gameStatus, GameStatus::NoWayOut);
    EXPECT_EQ(gameOvers, 1);
}

// The role starts with room for 3 cards, so of five carrots the first three stay, in their order.
// The fourth must also be gone from the lookup by id, or the run would keep a card that nobody
// holds.
TEST_F(RunTest, TheLastStepLeadsToTheNextLevelWithWhatTheHandMayHold) {
    Start();
    for (int i = 0; i < 5; ++i) Run().AddToHand(Me(), CardFactory::CreateCard(Carrot));
    // A copy, because the change of level shortens the hand.
    const std::vector<NormalCardPtr> hand = Me()->handCards;
    Empty({1, 1});
    Monster({1, 2}, 1);
    // Makes the next move the last of the level.
    Me()->SetStepLeft(1);
    Move(MoveDir::Right);
    EXPECT_EQ(Run().mapLevel, 2);
    EXPECT_EQ(Run().turnInLevel, 0);
    EXPECT_EQ(Run().GetBaseData().size(), 16u);
    EXPECT_THAT(Me()->handCards, ElementsAre(hand[0], hand[1], hand[2]));
    EXPECT_EQ(Run().GetCardByDataId(hand[3]->dataId), nullptr);
    EXPECT_EQ(Run().gameStatus, GameStatus::Normal);
}

TEST_F(RunTest, NobodyPlaysBetweenTwoLevels) {
    Start();
    Empty({1, 1});
    Monster({1, 2}, 1);
    Me()->SetStepLeft(1);
    // The action is sent directly and not through Move, so that the test can look at the moment
    // between the last step and the next level. Only the update after it brings the new level and
    // gives control back.
    TurnFlow::Do(PlayerAction::Move(*Me(), MoveDir::Right), By::Player);
    TurnFlow::Idle();
    EXPECT_FALSE(TurnFlow::CanOperate());
    FM::Update();
    TurnFlow::Idle();
    EXPECT_EQ(Run().mapLevel, 2);
    EXPECT_TRUE(TurnFlow::CanOperate());
}

// From level 1 a jump of 2 leads to 3. The extra turn start and the second update would carry it
// further if the jump were applied again. The jump of 9 goes beyond the last level and wins the
// run, and that too is reported only once.
TEST_F(RunTest, AJumpSkipsLevelsOnceHoweverOftenTheTurnEnds) {
    Start();
    Run().JumpLevel(2);
    Run().TryTurnStart();
    FM::Update();
    FM::Update();
    EXPECT_EQ(Run().mapLevel, 3);
    Run().JumpLevel(9);
    FM::Update();
    FM::Update();
    EXPECT_EQ(Run().gameStatus, GameStatus::Suc);
    EXPECT_EQ(gameOvers, 1);
}

TEST_F(RunTest, ABossLevelIsWonWhenItsBossFalls) {
    Start();
    // Three levels on from the first is the boss level. It has no limit of steps, which StepLeft
    // reports as -1.
    Run().JumpLevel(3);
    FM::Update();
    ASSERT_TRUE(Run().bossMode);
    ASSERT_TRUE(Run().bossCard);
    EXPECT_EQ(Me()->StepLeft(), -1);
    // A second run must not be won by the first one's boss.
    const MonsterPtr boss = Run().bossCard;
    // A jump is ignored while the boss stands: the run goes on and he keeps his cell.
    Run().JumpLevel(1);
    FM::Update();
    EXPECT_EQ(Run().gameStatus, GameStatus::Normal) << "no wormhole leads around him";
    EXPECT_EQ(Run().GetBaseData({boss->row, boss->col}), boss);
    Empty({1, 1});
    // Empty has cleared the board, so the boss is put back beside the role, weakened to 1 so that
    // the role survives the fight.
    Run().AddCard(boss, {1, 2});
    boss->val = 1;
    boss->extraVal = 0;
    Move(MoveDir::Right);
    EXPECT_EQ(Run().gameStatus, GameStatus::Suc);
    EXPECT_EQ(gameOvers, 1);
    EXPECT_GE(Run().levelCoin, 12);
}

// Both fall in the same step, and only the role is revived.
TEST_F(RunTest, ABossSaysFarewellBeforeTheVictory) {
    // Takes the place of the window as long as it lives. The farewell it hands out ends only when
    // the test calls Next, so the victory can be watched while it waits.
    struct Screen : RunScreen {
        Screen() { Use(this); }
        ~Screen() override { Use(nullptr); }
        CountDown BossFarewell(const MonsterPtr&) override { return farewell; }
        CountDown farewell = CountDown::Start(1);
    };
    Start();
    Run().JumpLevel(3);
    FM::Update();
    const MonsterPtr boss = Run().bossCard;
    Empty({1, 1});
    Run().AddCard(boss, {1, 2});
    boss->val = 1;
    boss->extraVal = 0;
    // The poison of 50 kills the role in the very step in which it beats the boss, and the death
    // is reported first.
    Me()->AddTag(TagIds::ZhongDu, 3, true, {50});
    const Screen screen;
    Move(MoveDir::Right);
    ASSERT_EQ(Run().gameStatus, GameStatus::Die);
    // The revived role must not lose the victory. It is held back while the farewell runs and
    // comes with the first settling after its end.
    TurnFlow::Do(PlayerAction::Revival(*Me()), By::Player);
    Referee::Settle();
    EXPECT_EQ(Run().gameStatus, GameStatus::Normal) << "he still speaks";
    screen.farewell.Next();
    Referee::Settle();
    EXPECT_EQ(Run().gameStatus, GameStatus::Suc);
    EXPECT_EQ(gameOvers, 2) << "the fall and the victory";
}

TEST_F(RunTest, AnUndoneStepBringsEverythingBack) {
    Start();
    Run().AddToHand(Me(), CardFactory::CreateCard(Carrot));
    // Taken after the card was added to the hand, so the undone step must bring back this card as
    // well.
    const std::uint64_t before = SimulatedRun::State();
    const int roleId = Me()->dataId;
    // The board is dealt and not arranged, so the first direction that is open is used.
    for (MoveDir dir : {MoveDir::Up, MoveDir::Down, MoveDir::Left, MoveDir::Right}) {
        if (!Run().CheckMove(*Me(), dir)) continue;
        Move(dir);
        break;
    }
    EXPECT_NE(SimulatedRun::State(), before);
    EXPECT_EQ(Run().GetStep(), 1);
    // Asking for more steps than the history holds changes nothing, not even by the one step there
    // is.
    Run().RecoverStep(2);
    EXPECT_EQ(Run().GetStep(), 1) << "more steps than there are";
    Run().RecoverStep(1);
    EXPECT_EQ(SimulatedRun::State(), before);
    EXPECT_EQ(SimulatedRun::Fault(), "");
    // The restored run must be of one piece: the lookup by id has to find the very objects that Me
    // and the hand refer to.
    EXPECT_EQ(Run().GetCardByDataId(roleId), Me());
    EXPECT_EQ(Run().GetCardByDataId(Me()->handCards[0]->dataId), Me()->handCards[0]);
    EXPECT_TRUE(TurnFlow::CanOperate());
}

TEST_F(RunTest, ThePlayerTakesOneStepOfEachLevelBack) {
    using enum BaseMapData::Undo;
    Start();
    Empty({1, 1});
    Monster({1, 2}, 4);
    Monster({1, 3}, 1);
    // Goes through the turn flow as the player's own request does, so the limits of undoing apply,
    // unlike with RecoverStep.
    const auto undo = [] { TurnFlow::Do(PlayerAction::Undo(*Me()), By::Player); };
    const std::uint64_t before = SimulatedRun::State();
    // Without a step behind it the request does nothing, and it does not use up the one undo of
    // the level.
    undo();
    EXPECT_EQ(Run().CanUndo(), NoStep);
    Move(MoveDir::Right);
    // The experience is the value of the beaten monster, and the undo takes it back to 0.
    EXPECT_EQ(Run().exp, 4);
    undo();
    EXPECT_EQ(SimulatedRun::State(), before);
    EXPECT_EQ(Run().exp, 0);

    Move(MoveDir::Right);
    const std::uint64_t after = SimulatedRun::State();
    EXPECT_EQ(Run().CanUndo(), Used) << "the step that was taken back does not bring it back";
    undo();
    EXPECT_EQ(SimulatedRun::State(), after);

    // A new level brings a new undo, but the history before it is out of reach.
    Run().NextLevel();
    EXPECT_EQ(Run().CanUndo(), NoStep) << "not into the level before";
    Empty({1, 1});
    Monster({1, 2}, 1);
    Monster({1, 3}, 1);
    Move(MoveDir::Right);
    EXPECT_EQ(Run().CanUndo(), Possible);
}

// Each case starts from a step that could be undone, lets one thing happen and expects the reason
// that now forbids it. The next step can be undone again, so the ban covers just the step in which
// it happened.
TEST_F(RunTest, AStepThatBroughtSomethingToKeepIsNotTakenBack) {
    using enum BaseMapData::Undo;
    struct Case {
        const char* what;
        BaseMapData::Undo why;
        std::function<void()> happens;
    };
    const Case cases[] = {
        {"a soul", Gain, [] { Run().FoundSoul(Stumpling); }},
        {"a fragment", Gain, [] { Run().FoundFragment(1); }},
        {"a store", Store, [] { RunStore(); }},
        {"a card that was played in a store", Store,
         [] {
             // The store is left only after the card was played, and the reason has to hold both
             // before and after that.
             RunStore store;
             TurnFlow::Do(PlayerAction::HandCard(*Me(), Me()->handCards.at(0)), By::Player);
             EXPECT_EQ(Run().CanUndo(), Store) << "while it is open";
             store.Leave();
         }},
        {"a question", Answer, [] { Quiz(nullptr, Me(), 0).Answer(true); }},
        {"death", Fall,
         [] {
             Me()->Hurt({nullptr, -99});
             Run().CheckDead(Me());
         }},
        {"a revival", Fall, [] { EM::Send(ReviveGranted{}); }},
    };
    for (const Case& c : cases) {
        Start();
        Empty({1, 1});
        // The first two monsters are for the two moves to the right; the third still lies beside
        // the role after them.
        for (const Cell cell : {Cell{1, 2}, Cell{1, 3}, Cell{0, 3}}) Monster(cell, 1);
        Run().AddToHand(Me(), CardFactory::CreateCard(Carrot));
        Move(MoveDir::Right);
        ASSERT_EQ(Run().CanUndo(), Possible);
        c.happens();
        EXPECT_EQ(Run().CanUndo(), c.why) << c.what;
        // A dead role cannot make the second move, so it is revived first.
        if (Run().IsOver()) EM::Send(ReviveGranted{});
        Move(MoveDir::Right);
        EXPECT_EQ(Run().CanUndo(), Possible) << "the step after " << c.what;
        TurnFlow::Close();
    }
}

TEST_F(RunTest, StepsOfAMadRoleAreNotTakenBack) {
    Start();
    Empty({0, 0});
    // The monsters form a path along the edge, so that the role has a card ahead on each step, the
    // forced ones included.
    for (const Cell cell : {Cell{0, 1}, Cell{0, 2}, Cell{0, 3}, Cell{1, 3}, Cell{2, 3}}) Monster(cell, 1);
    Move(MoveDir::Right);
    ASSERT_EQ(Run().CanUndo(), BaseMapData::Undo::Possible);
    constexpr int turns = 2;
    Me()->AddTag(TagIds::DianKuang, turns, true);
    const int before = Run().stepCount;
    // The role moves by itself with each round of update and idle. The limit of 20 frames ends the
    // test if the tag never runs out.
    for (int frame = 0; frame < 20 && Me()->HasTag(TagIds::DianKuang); ++frame) {
        EXPECT_EQ(Run().CanUndo(), BaseMapData::Undo::Madness) << "step " << Run().stepCount;
        FM::Update();
        TurnFlow::Idle();
    }
    // Two turns of madness make exactly two steps. The tag is gone by now, yet the last step stays
    // barred until the role has made one of its own.
    EXPECT_EQ(Run().stepCount, before + turns);
    EXPECT_EQ(Run().CanUndo(), BaseMapData::Undo::Madness) << "the last one was forced, too";
    Empty({1, 1});
    for (const Cell cell : {Cell{1, 2}, Cell{1, 3}}) Monster(cell, 1);
    Move(MoveDir::Right);
    EXPECT_EQ(Run().CanUndo(), BaseMapData::Undo::Possible);
}

TEST_F(RunTest, OnlyChaptersTakeStepsBack) {
    // A negative chapter in the normal mode, so the mode alone does not decide.
    GameStartResult lesson = RunWorld::Start(1);
    lesson.chapter = -1;
    for (const GameStartResult& start :
         {lesson, RunWorld::Start(1, 1, GameMode::EndLess), RunWorld::Start(1, 1, GameMode::DailyChallenge),
          RunWorld::Start(1, 1, GameMode::PvP)}) {
        Start(start);
        // Adds a step to the history, so that the refusal comes from the kind of run and not from
        // a lack of steps. The count of 1 after the request shows that nothing was taken back.
        BaseMapData::Instance->AddHistory();
        EXPECT_EQ(BaseMapData::Instance->CanUndo(), BaseMapData::Undo::Never) << static_cast<int>(start.gameMode);
        TurnFlow::Do(PlayerAction::Undo(*Me()), By::Player);
        EXPECT_EQ(BaseMapData::Instance->GetStep(), 1);
        TurnFlow::Close();
    }
}

// The role ends where it began and the giant keeps its cell. The role loses 10 health, although
// the giant's value is just 3.
TEST_F(RunTest, GiantsThrowTheRoleBack) {
    Start();
    Empty({1, 1});
    const MonsterPtr giant = Monster({1, 2}, 3);
    giant->AddTag(TagIds::JuWu, 0, true);
    Move(MoveDir::Right);
    EXPECT_EQ(Me()->Pos(), (Cell{1, 1}));
    EXPECT_EQ(Me()->nowHp, 10);
    EXPECT_EQ(Run().GetBaseData({1, 2}), giant);
    EXPECT_EQ(SimulatedRun::Fault(), "");
}

// The role has left its cell by then, but its picture has not.
TEST_F(RunTest, TheSecretOfTheBossLevelsNeverTakesTheRolesPlace) {
    using enum MoveDir;
    // What AddCards places depends on random numbers, so many seeds are tried.
    for (int seed = 1; seed <= 30; ++seed) {
        Start(RunWorld::Start(seed));
        Empty({2, 1});
        Run().bossMode = true;
        // The way leads up to {0, 1}, back to {2, 1} and then to and fro around it, so it stays on
        // the board and keeps returning to cells that were just left.
        for (MoveDir dir : {Up, Up, Down, Down, Left, Right, Left, Right, Up, Down}) {
            // The cards are added and drawn before the role moves, so each move meets a board that
            // was filled while the role was still on its old cell.
            Run().AddCards();
            Redraw();
            Run().PlayerMove(Me(), dir);
        }
        EXPECT_EQ(Run().GetBaseData(Me()->Pos()), Me()) << "seed " << seed;
        EXPECT_EQ(Run().GetCardByDataId(Me()->dataId), Me()) << "seed " << seed;
        TurnFlow::Close();
    }
}

TEST_F(RunTest, CardsWithTheHandAffixAreTakenAndNotUsed) {
    Start();
    Empty({1, 1});
    // Below the maximum, so that a meal eaten by mistake would show as a gain. The health changes
    // only when the card is used from the hand.
    Me()->nowHp = 10;
    const NormalCardPtr meal = Put(CardFactory::CreateCard(CardIds::HuLuoBo), {1, 2});
    Monster({3, 3}, 1);
    meal->AddTag(TagIds::ShouPai, 0, true);
    Move(MoveDir::Right);
    EXPECT_EQ(Me()->Pos(), (Cell{1, 2}));
    EXPECT_EQ(Me()->nowHp, 10);
    ASSERT_THAT(Me()->handCards, ElementsAre(meal));
    EXPECT_EQ(SimulatedRun::Fault(), "");
    Use(meal);
    EXPECT_GT(Me()->nowHp, 10);
}

TEST_F(RunTest, SomeCardsStripTheArmourOfWhoeverStepsOnThem) {
    Start();
    Empty({1, 1});
    Monster({1, 2}, 1)->AddTag(TagIds::HuiShang, 0, true);
    Monster({3, 3}, 1);
    // The armour is stripped before the fight and absorbs nothing: even the value of 1 goes to the
    // health, 20 - 1 = 19.
    Me()->armor = 45;
    // Empties the recorder, so that the reports read below come from the move.
    world.reports.Take();
    Move(MoveDir::Right);
    EXPECT_EQ(Me()->armor, 0);
    EXPECT_EQ(Me()->nowHp, 19);
    EXPECT_THAT(world.reports.Take(), testing::Contains(49));
}

TEST_F(RunTest, EmptyCellsCountOnlyNextToCards) {
    Start();
    Empty({0, 0});
    // A dead monster leaves its cell free but still counts as a neighbour: {0, 2} is empty, and
    // {0, 1}, {0, 3} and {1, 2} are next to it. {1, 0} is in the first list only because of the
    // role, and so it is missing from the second. {1, 1} touches both only at a corner and is in
    // neither.
    Monster({0, 2}, 1)->isDead = true;
    const std::vector<Cell> empty = Run().GetEmptyPos();
    EXPECT_THAT(empty, ElementsAre(Cell{0, 1}, Cell{0, 2}, Cell{0, 3}, Cell{1, 0}, Cell{1, 2}));
    // Not next to the role alone, and not onto it.
    EXPECT_THAT(Run().GetCanTelepotPos(*Me()), ElementsAre(Cell{0, 1}, Cell{0, 2}, Cell{0, 3}, Cell{1, 2}));
}

TEST_F(RunTest, TheDeckKeepsSkippedCardsForTheNextDeal) {
    DeckQueue deck({1, 7, 1}, 3);
    // A copy with the same order, so the first card of deck tells what lies on top of this one. If
    // that is 1, skipping 1 yields 7, and the next call without exclusions yields the skipped 1.
    // When all cards are excluded, or the deck is empty, the answer is 0.
    DeckQueue same = deck;
    const int first = deck.Next({});
    const int other = first == 1 ? 7 : 1;
    EXPECT_EQ(same.Next({first}), other);
    EXPECT_EQ(same.Next({}), first);
    EXPECT_EQ(same.Next({1, 7}), 0);
    EXPECT_EQ(DeckQueue({}, 3).Next({}), 0);
}

// AddBtfsAttack returns how many different ids it has seen, so repeating 4 stays at 1 and 5 makes
// it 2. AddData tells whether the mark was new. Clear drops the marks, as the end of a turn must.
TEST_F(RunTest, MarksLastForOneTurn) {
    EXPECT_EQ(TurnTempData::AddBtfsAttack(4), 1);
    EXPECT_EQ(TurnTempData::AddBtfsAttack(4), 1);
    EXPECT_EQ(TurnTempData::AddBtfsAttack(5), 2);
    EXPECT_TRUE(TurnTempData::AddData(TurnTempData::AttackMark, Cell{1, 2}));
    EXPECT_FALSE(TurnTempData::AddData(TurnTempData::AttackMark, Cell{1, 2}));
    TurnTempData::Clear();
    EXPECT_FALSE(TurnTempData::CheckData(TurnTempData::AttackMark, Cell{1, 2}));
}

}  // namespace
}  // namespace duskvale
