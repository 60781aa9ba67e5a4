#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCrystalUtils.h"
#include "game/rules/cards/RoleEvents.h"
#include "tests/rules/BoardFixture.h"
#include "tests/rules/FindsRecorder.h"
#include "tests/rules/Run.h"

namespace duskvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAre;

class CardUtilsTest : public RulesTest {
  protected:
    // Every card stands where it believes to stand, can be found by its number, and is shown there.
    void ExpectOrder() const {
        for (int row = 0; row < 4; ++row) {
            for (int col = 0; col < 4; ++col) {
                const Cell cell{row, col};
                const CardPtr card = run->GetBaseData(cell, true);
                const ViewPtr view = Board().GetCardView(cell);
                if (!card) {
                    EXPECT_FALSE(view->isShow) << row << "," << col;
                    continue;
                }
                EXPECT_EQ(card->Pos(), cell);
                EXPECT_EQ(run->GetCardByDataId(card->dataId), card);
                EXPECT_TRUE(view->isShow && view->c == card) << row << "," << col;
            }
        }
    }
    std::vector<Cell> MonsterCells() const {
        std::vector<Cell> cells;
        for (const MonsterPtr& monster : run->GetMonsters()) cells.push_back(monster->Pos());
        return cells;
    }
    MonsterPtr Dying(Cell cell) {
        const MonsterPtr monster = AddMonster(cell, 13);
        monster->Die(Hit(nullptr, 0));
        return monster;
    }
};

TEST_F(CardUtilsTest, Directions) {
    EXPECT_EQ(CardUtils::MoveToNext({0, 1}, MoveDir::Up), (Cell{-1, 1}));
    EXPECT_EQ(CardUtils::MoveToNext({0, 1}, MoveDir::None), (Cell{0, 1}));
    EXPECT_EQ(CardUtils::CalDirByPos({1, 1}, {2, 3}), MoveDir::Down);
    EXPECT_EQ(CardUtils::CalDirByPos({1, 3}, {1, 0}), MoveDir::Left);
    EXPECT_EQ(CardUtils::CalDirByPos({1, 3}, {1, 3}), MoveDir::None);
}

TEST_F(CardUtilsTest, CardsChangePlaces) {
    const MonsterPtr a = AddMonster({0, 0}), b = AddMonster({3, 3});
    const RolePtr role = AddRole({1, 1});
    CardUtils::CardExchange(a, b);
    EXPECT_EQ(a->Pos(), (Cell{3, 3}));
    ExpectOrder();
    CardUtils::CardTeleport(role, {0, 0});
    EXPECT_EQ(b->Pos(), (Cell{1, 1})) << "an occupied cell is exchanged";
    ExpectOrder();
    CardUtils::CardTeleport(a, {2, 0});
    EXPECT_EQ(a->Pos(), (Cell{2, 0}));
    ExpectOrder();
    CardUtils::CardExchangeByPosi({2, 0}, {1, 1});
    CardUtils::CardExchangeByPosi({1, 1}, {0, 0});
    EXPECT_EQ(role->Pos(), (Cell{1, 1}));
    EXPECT_EQ(a->Pos(), (Cell{0, 0}));
    CardUtils::CardExchange(a, a);
    ExpectOrder();
}

// A board whose effects last until the test ends them.
class SlowBoard : public Picture {
  public:
    SlowBoard() { Board().Use(this); }
    ~SlowBoard() override { Board().Use(nullptr); }
    CountDown PlayEffect(CardEffectName, const Spot&, float) override {
        running.push_back(CountDown::Start(1));
        return running.back();
    }
    // Ends what is running now; what follows from it goes on.
    void EndEffects() {
        for (const CountDown& effect : std::exchange(running, {})) effect.Next();
    }
    std::vector<CountDown> running;
};

TEST_F(CardUtilsTest, AnimationsAreSharedAndExchangesWaitForEachOther) {
    SlowBoard slow;
    const MonsterPtr a = AddMonster({0, 0}), b = AddMonster({0, 1}), c = AddMonster({0, 2});
    const CountDown first = CardUtils::CardExchangeByPosi({0, 0}, {0, 1});
    const CountDown second = CardUtils::CardExchangeByPosi({0, 1}, {0, 2});
    EXPECT_EQ(a->Pos(), (Cell{0, 1}));
    EXPECT_EQ(c->Pos(), (Cell{0, 2})) << "not yet";
    EXPECT_THAT(slow.running, SizeIs(2));
    CardUtils::CardDisappear(Cell{0, 0});
    EXPECT_THAT(slow.running, SizeIs(2)) << "it is on its way already";
    slow.EndEffects();
    EXPECT_FALSE(first.IsFinished());
    slow.EndEffects();
    EXPECT_TRUE(first.IsFinished());
    EXPECT_EQ(a->Pos(), (Cell{0, 2}));
    for (int i = 0; i < 2; ++i) slow.EndEffects();
    EXPECT_TRUE(second.IsFinished());
    ExpectOrder();

    // A run that ends in the middle of an exchange does not block the next.
    CardUtils::CardExchangeByPosi({0, 0}, {0, 1});
    Board().Clear();
    Session::EndRun();
    ShowAll();
    const CardPtr next = run->GetBaseData(Cell{0, 0});
    CardUtils::CardExchangeByPosi({0, 0}, {0, 2});
    EXPECT_EQ(next->Pos(), (Cell{0, 2}));
}

TEST_F(CardUtilsTest, AReplacedCardIsGone) {
    const MonsterPtr old = AddMonster({0, 0}), fresh = CardFactory::CreateMonster(2);
    CardUtils::CardReplace(Board().GetCardView(old), fresh);
    EXPECT_EQ(run->GetBaseData(Cell{0, 0}), fresh);
    EXPECT_FALSE(run->GetCardByDataId(old->dataId));
    ExpectOrder();
}

TEST_F(CardUtilsTest, ShufflingShowsEveryCardInItsNewPlace) {
    AddRole({1, 1});
    AddMonster({0, 0});
    CardUtils::AddAndShuffle();
    EXPECT_THAT(run->GetBaseData(), SizeIs(16));
    ExpectOrder();
}

TEST_F(CardUtilsTest, ASplitFillsFreeCellsFirst) {
    const MonsterPtr slime = Dying({0, 0});
    CardUtils::CardDivide(slime, 0, {});
    EXPECT_THAT(MonsterCells(), IsEmpty());
    CardUtils::CardDivide(slime, 1, {});
    EXPECT_THAT(MonsterCells(), SizeIs(2));
    for (Cell cell : MonsterCells()) EXPECT_LE(cell.row + cell.col, 1);
    ExpectOrder();
}

TEST_F(CardUtilsTest, ASplitPushesLinesAway) {
    // Up is one card at the edge, right a line that ends at a boss, left a free line, and below it a role.
    const MonsterPtr slime = AddMonster({1, 1}, 13);
    const MonsterPtr up = AddMonster({0, 1}), left = AddMonster({1, 0}), right = AddMonster({1, 2});
    const MonsterPtr boss = AddMonster({1, 3}, 2);
    const RolePtr role = AddRole({2, 1});
    // The slime's own cell is taken by whatever killed it.
    const std::vector<int> none;
    CardUtils::DivideMove(slime, MoveDir::Down, none);
    EXPECT_EQ(role->Pos(), (Cell{3, 1}));
    CardUtils::DivideMove(slime, MoveDir::Right, none);
    EXPECT_FALSE(run->GetCardByDataId(right->dataId)) << "crushed";
    EXPECT_EQ(boss->Pos(), (Cell{1, 3}));
    CardUtils::DivideMove(slime, MoveDir::Up, none);
    EXPECT_FALSE(run->GetCardByDataId(up->dataId)) << "off the board";
    EXPECT_FALSE(run->GetCardByDataId(left->dataId) == nullptr);
    for (const Cell cell : {Cell{2, 1}, Cell{1, 2}, Cell{0, 1}}) EXPECT_EQ(run->GetBaseData(cell)->Id(), 13);
    ExpectOrder();

    CardUtils::DivideMove(slime, MoveDir::Down, none);
    EXPECT_EQ(role->Pos(), (Cell{3, 1})) << "a role is never pushed off";
    EXPECT_THAT(CardUtils::FindDividePosition(slime, 4), testing::Not(testing::Contains(MoveDir::Down)));
}

TEST_F(CardUtilsTest, EqualCardsMergeInTheMiddle) {
    const MonsterPtr a = AddMonster({0, 0}), b = AddMonster({0, 1}), c = AddMonster({0, 2});
    AddMonster({1, 2}, 13);
    EXPECT_THAT(CardUtils::CheckCombine(b, 3), ElementsAre(b, c, a));
    EXPECT_THAT(CardUtils::CheckCombine(b, 4), IsEmpty());
    const std::vector<CardPtr> cards = CardUtils::CheckCombine(a, 3);
    EXPECT_EQ(CardUtils::GetMiddleCard(cards), b);
    EXPECT_EQ(CardUtils::GetMiddleCard({a, b}), a);

    const MonsterPtr merged = CardFactory::CreateMonster(2);
    CardUtils::CardCombine(cards, 3, {}, [&](const CardPtr& middle) { run->AddCard(merged, middle->Pos()); });
    EXPECT_EQ(run->GetBaseData(Cell{0, 1}), merged);
    ShowAll();
    ExpectOrder();
    EXPECT_THAT(CardUtils::CheckCombine(AddMonster({3, 3}), 1), IsEmpty()) << "once a turn";
    TurnTempData::Clear();
    EXPECT_THAT(CardUtils::CheckCombine(run->GetMonsters().back(), 1), SizeIs(1));
}

TEST_F(CardUtilsTest, CrystalsMakeFormulas) {
    FindsRecorder finds;
    const RolePtr role = AddRole({0, 0});
    const MonsterPtr one = AddMonster({1, 0}), boss = AddMonster({1, 1}, 2);
    const auto made = Watch<CrystalCombineData>();
    auto combine = [&](const char* key) {
        for (const char* digit = key; *digit; ++digit) role->AddCrystal(*digit - '0');
        RoleCrystalUtils::CheckFormula(role);
    };
    combine("10");
    EXPECT_THAT(*made, IsEmpty());
    EXPECT_THAT(role->Crystals(), SizeIs(2));
    combine("1");
    EXPECT_EQ(role->armor, 5);
    combine("111");
    EXPECT_EQ(role->handCards.back()->Id(), 38);
    role->nowHp = 5;
    combine("202");
    EXPECT_EQ(role->nowHp, 10);
    combine("001");
    EXPECT_THAT(role->Crystals(), IsEmpty());
    ASSERT_THAT(*made, SizeIs(4));
    EXPECT_FALSE(made->back().success);

    const int draws = Draws();
    combine("000");
    EXPECT_EQ(Draws(), draws + 4) << "damage for each, then a stun for each";
    EXPECT_THAT(one->GetFinalVal(), testing::AllOf(testing::Ge(7), testing::Le(9)));
    EXPECT_LT(boss->GetFinalVal(), 30);
    EXPECT_THAT(finds.formulas, ElementsAre(5, 1, 7, 0));
}

using FormulaTest = BoardTest;

TEST_F(FormulaTest, MayStrike) {
    using enum CrystalHurtTargetType;
    struct Case {
        int damage;
        CrystalHurtTargetType target;
        int bossDamage;
        std::vector<int> left;
    };
    const Case cases[] = {
        {2, Monster_All, 0, {3, 6, 6, 30}},     {2, Monster_Max_Val, 0, {5, 6, 8, 30}},
        {2, Monster_Min_Val, 0, {3, 8, 8, 30}}, {0, Monster_All, 7, {5, 8, 8, 23}},
        {0, Monster_All, 0, {5, 8, 8, 30}},
    };
    for (const Case& c : cases) {
        Start();
        Empty({0, 0});
        Run().SetBoss(Monster({1, 3}, "NormalMonster", {{"val", {30}}}, {.rank = MonsterType::Boss}));
        const int values[] = {5, 8, 8};
        for (int col = 0; col < 3; ++col) Monster({1, col}, values[col]);
        const int draws = Run().Random.count;
        Formula formula;
        formula.HurtVal = c.damage;
        formula.HurtTargetType = c.target;
        formula.BossHurtVal = c.bossDamage;
        EXPECT_TRUE(RoleCrystalUtils::DoCorrectFormula(Me(), "000", formula).IsFinished());
        const std::vector<int> board = Values();
        EXPECT_EQ(std::vector(board.begin() + 4, board.begin() + 8), c.left);
        EXPECT_EQ(Run().Random.count, draws);
        formula.HurtVal = 1;
        formula.HurtTargetType = static_cast<CrystalHurtTargetType>(9);
        EXPECT_THROW(RoleCrystalUtils::DoCorrectFormula(Me(), "000", formula), std::out_of_range);
        TurnFlow::Close();
    }
}

// ---- Cards that are nothing but their configuration ---------------------------------------------------------------

TEST_F(CardUtilsTest, ConfiguredCardsDoAsTheyAreTold) {
    const RolePtr role = AddRole({0, 0});
    const MonsterPtr weak = AddMonster({1, 0}, 1, 3), strong = AddMonster({1, 1});
    const ViewPtr view = Board().GetCardView(role);

    CardFactory::CreateCard(1, 2)->CardEffect(view, role);
    EXPECT_EQ(role->coins, 3);
    CardFactory::CreateCard(1)->CardEffect(view, weak);

    CardFactory::CreateCard(100)->CardEffect(view, role);
    EXPECT_TRUE(weak->isDead);
    EXPECT_EQ(strong->GetFinalVal(), 6);

    role->AddTag(TagIds::XuanYun, 3);
    role->AddTag(TagIds::QinShi, -1);
    CardFactory::CreateCard(102, 1)->CardEffect(view, role);
    EXPECT_EQ(role->GetTag(TagIds::XuanYun)->turnCount, 5);
    CardFactory::CreateCard(102, 2)->CardEffect(view, role);
    EXPECT_EQ(role->GetTag(TagIds::XuanYun)->turnCount, 3);
    EXPECT_EQ(role->GetTag(TagIds::QinShi)->turnCount, -1) << "for good is for good";

    CardFactory::CreateCard(103)->CardEffect(view, role);
    EXPECT_THAT(role->handCards, SizeIs(2));

    AddMonster({2, 2});
    CardFactory::CreateCard(101)->CardEffect(view, role);
    EXPECT_THAT(run->GetMonsters(), IsEmpty());
    EXPECT_THAT(run->GetNormalCards(), SizeIs(2));
}

TEST_F(CardUtilsTest, CardsFollowTheLevelOfTheRun) {
    const NormalCardPtr fixed = CardFactory::CreateCard(1, 3), open = CardFactory::CreateCard(1, 0),
                        high = CardFactory::CreateCard(1, 9);
    EXPECT_EQ(fixed->GetNowLv(), 3);
    EXPECT_EQ(open->GetNowLv(), 1);
    EXPECT_EQ(high->GetNowLv(), 5);
}

}  // namespace
}  // namespace duskvale
