/*
 * Sets single monsters on a nearly empty board and checks the trick of each, which comes either
 * from TurnEffect or from a hit by the role. The role stays at {1, 1} while SetUp clears the cells
 * around it, so distances in the tests are counted from there. The attributes given to each
 * monster supply the numbers that the expectations are worked out from. The last test puts a
 * picture of its own on the board to see what is shown at cards in the hand.
 */
#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/run/TurnTempData.h"
#include "game/rules/tags/TagIds.h"
#include "tests/rules/BoardFixture.h"

// Monsters with a trick of their own.
namespace duskvale {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::SizeIs;

// The sprites and their kin get the same group, so that the explosion can be seen to spare it.
constexpr int fire = 3;

class TrickstersTest : public BoardTest {
  protected:
    void SetUp() override {
        Start();
        Empty({1, 1});
    }
    // Damage is passed as a positive number and negated here. The way matters to monsters such as
    // the robe, which answers a distant hit differently from a near one.
    static ValChangeResult Hit(const CardPtr& card, int damage, ChangeWay way = ChangeWay::Near) {
        const ValChangeResult result = card->ValChange({Me(), -damage, Me(), ChangeType::Soul, NatureType::None, way});
        Redraw();
        return result;
    }
    NormalCardPtr InHand(const std::string& className, CardType type, int subType = 0) {
        const NormalCardPtr card = Card(className, {{"val", {3}}}, type, subType);
        Run().AddToHand(Me(), card);
        return card;
    }
};

TEST_F(TrickstersTest, TheBeanFleesToTheFirstOfTheFarthestPlaces) {
    const MonsterPtr bean = Monster({1, 2}, "MiShiDouDou", {{"val", {2}}});
    Monster({3, 0}, 1);
    // Both strangers are equally far from the role, two cells one way and one the other, so the
    // tie goes to the earlier row. The bean and the card there trade places.
    const MonsterPtr there = Monster({0, 3}, 1);
    bean->TurnEffect();
    EXPECT_EQ(bean->Pos(), (Cell{0, 3}));
    EXPECT_EQ(there->Pos(), (Cell{1, 2}));
    bean->TurnEffect();
    EXPECT_EQ(bean->Pos(), (Cell{0, 3})) << "nobody is near";
}

TEST_F(TrickstersTest, TheRobeThrowsBackOnlyWhatComesFromAfar) {
    const MonsterPtr robe = Monster({3, 1}, "MiShiFaPao", {{"val", {9}}, {"pro", {0.0}}, {"cardId", {5}}});
    Me()->armor = 5;
    // The distant hit is refused and its 4 points fall on the role, 20 - 4 = 16, although there
    // are 5 points of armour. The near hit below takes the robe from 9 to 5 and costs the role
    // nothing.
    EXPECT_EQ(Hit(robe, 4, ChangeWay::Distance).status, ResultStatus::Invalid);
    EXPECT_EQ(robe->GetFinalVal(), 9);
    EXPECT_EQ(Me()->nowHp, 16) << "magic passes armour";
    EXPECT_THAT(world.reports.Take(), Contains(AchieveIds::HitByReflectedShot));
    Hit(robe, 4);
    EXPECT_EQ(robe->GetFinalVal(), 5);
    EXPECT_EQ(Me()->nowHp, 16);
}

TEST_F(TrickstersTest, TheCharmBurnsACardBeforeItLeavesOne) {
    InHand("BaseFood", CardType::Food);
    // If the new card came first, the burning could fall on it. One card with the new id shows
    // that the food was burnt before.
    Hit(Monster({3, 1}, "MiShiFuZhou", {{"val", {1}}, {"pro", {1.0}}, {"cardId", {CardIds::FeiBiao}}}), 1);
    ASSERT_THAT(Me()->handCards, SizeIs(1));
    EXPECT_EQ(Me()->handCards[0]->Id(), CardIds::FeiBiao);
}

TEST_F(TrickstersTest, TheFireSpriteBurnsOrExplodes) {
    const MonsterPtr near = Monster({1, 3}, 9), far = Monster({3, 3}, 9);
    const MonsterPtr kin = Monster({0, 2}, "NormalMonster", {{"val", {9}}}, {.group = fire});
    const auto sprite = [this](double burning, double explosion) {
        return NewMonster(
            "HuoJingLing",
            {{"val", {2}}, {"burningRate", {burning}}, {"explosionRate", {explosion}}, {"explosionHurt", {4}}},
            {.group = fire});
    };
    // The bomb touches the role, near and kin. The role drops from 20 to 16 and near from 9 to 5,
    // while kin is spared for its group and far is out of reach.
    const MonsterPtr bomb = Put(sprite(0, 1), {1, 2});
    bomb->TurnEffect();
    EXPECT_EQ(Me()->nowHp, 16);
    EXPECT_TRUE(Me()->HasTag(TagIds::RanShao));
    EXPECT_EQ(near->GetFinalVal(), 5);
    EXPECT_EQ(kin->GetFinalVal(), 9);
    EXPECT_EQ(far->GetFinalVal(), 9);
    EXPECT_EQ(bomb->GetFinalVal(), 2);
    bomb->TurnEffect();
    EXPECT_EQ(Me()->nowHp, 16) << "nobody is left to be set on fire";

    // The burning has to go first, since a sprite that finds nobody to set on fire does nothing,
    // as was just seen.
    Me()->RemoveTag(TagIds::RanShao);
    // With both rates at 1 the burning comes before the explosion and replaces it: the tag is
    // there with 5 turns, but the role keeps its 16. The sprite is two rows away, so burning needs
    // no contact.
    Put(sprite(1, 1), {3, 0})->TurnEffect();
    EXPECT_EQ(Me()->GetTag(TagIds::RanShao)->GetTurnCount(), 5);
    EXPECT_EQ(Me()->nowHp, 16);
}

TEST_F(TrickstersTest, TheElephantForgetsItsWounds) {
    const MonsterPtr elephant = Monster({3, 3}, "JuXiang", {{"val", {3}}, {"maxHp", {10}}});
    // The elephant starts from maxHp and not from val: 10 - 6 = 4.
    Hit(elephant, 6);
    EXPECT_EQ(elephant->GetFinalVal(), 4);
    elephant->TurnEffect();
    EXPECT_EQ(elephant->GetFinalVal(), 10);
}

TEST_F(TrickstersTest, TheJesterLengthensItsKillersTroubles) {
    Me()->AddTag(TagIds::ZhongDu, 2, true);
    Me()->AddTag(TagIds::XuanYun, -1, true);
    Me()->AddTag(TagIds::HuiFu, 2, true);
    // The killer's harmful tags gain 3 turns, 2 + 3 = 5. A count of -1 must stay as it is, since
    // adding 3 would turn it into an ordinary count of 2, and the helpful HuiFu is left alone.
    Hit(Monster({3, 3}, "XueLinXiaoChou", {{"val", {1}}, {"buffTurn", {3}}}), 1);
    std::vector<int> turns;
    for (const std::string& id : {TagIds::ZhongDu, TagIds::XuanYun, TagIds::HuiFu}) {
        turns.push_back(Me()->GetTag(id)->GetTurnCount());
    }
    EXPECT_THAT(turns, ElementsAre(5, -1, 2));
}

TEST_F(TrickstersTest, TheApeKingHidesUntilThreeBigApesCallIt) {
    const MonsterPtr king = Monster({0, 3}, 9, MonsterIds::ApeKing);
    king->TurnEffect();
    const CardPtr cover = Run().GetBaseData({0, 3});
    EXPECT_TRUE(cover && cover != king);
    // Three apes fill the left of the bottom row and the first one acts. The king then comes out
    // in the middle cell, {3, 1}.
    const auto merge = [this] {
        for (int col : {0, 1, 2}) Monster({3, col}, 6, MonsterIds::BigApe);
        Run().GetBaseData({3, 0})->TurnEffect();
    };
    merge();
    EXPECT_EQ(Run().GetBaseData({3, 1}), king);
    EXPECT_EQ(Run().bossCard, king);
    // The king that comes must be the hidden one, so there may not be a second on the board.
    EXPECT_THAT(Run().GetMonsters([](const BaseMonster& ape) { return ape.Id() == MonsterIds::ApeKing; }), SizeIs(1));
    king->TurnEffect();
    EXPECT_EQ(Run().GetBaseData({3, 1}), king) << "it hides only once";

    // The next three call a rival, and the two kings leave to settle it.
    Run().ExchangeCard(king, Run().GetBaseData({0, 3}));
    for (int col : {0, 1, 2}) Run().RemoveCard(Run().GetBaseData({3, col}));
    // Otherwise, what the first merge left in the turn's data would still be there for the second.
    TurnTempData::Clear();
    const int level = Run().mapLevel;
    merge();
    Redraw();
    EXPECT_EQ(Run().mapLevel, level + 2) << "and take a level with them";
}

// Notes what is shown at cards that are not on the board.
class HandWatcher : public Picture {
  public:
    HandWatcher() {
        // The picture is put in place first, so that both refreshes already run with it.
        Board().Use(this);
        Board().ResetRolesView();
        Board().RefreshHand();
    }
    // The board was handed a plain pointer to this object, so it must let go of it before the
    // object is gone.
    ~HandWatcher() override { Board().Use(nullptr); }

    void PlayStamp(Stamp, const Spot& at) override { Note(stamped, at); }
    void PlayNumber(int, NumberStyle, const Spot& at) override { Note(numbered, at); }

    std::vector<CardPtr> stamped, numbered;

  private:
    static void Note(std::vector<CardPtr>& cards, const Spot& at) {
        // A spot may come without a view, and a card on the board has a cell; neither is noted.
        if (at.view && !at.view->HasCell()) cards.push_back(at.view->c);
    }
};

TEST_F(TrickstersTest, ThePlayerSeesWhatHappensToHandCards) {
    const HandWatcher seen;
    Monster({3, 3}, "JuXiangShouWei", {{"val", {2}}, {"maxCount", {1}}});
    const NormalCardPtr spell = Card("magic.FuWenJiaGuMagic", {{"pro", {0.5}}}, CardType::Magic);
    Use(spell);
    EXPECT_THAT(seen.stamped, ElementsAre(spell)) << "why it did nothing";

    const NormalCardPtr sword = InHand("equip.SwordCard", CardType::Equip);
    // The food shows that the gain goes to the sword alone: 3 + 2 = 5, with a single number shown.
    InHand("BaseFood", CardType::Food);
    Hit(Monster({3, 0}, "XueLinMaoJiang", {{"val", {1}}, {"addVal", {2}}}), 1);
    EXPECT_EQ(sword->GetFinalVal(), 5);
    EXPECT_THAT(seen.numbered, ElementsAre(sword));
}

}  // namespace
}  // namespace duskvale
