/*
 * Sets up single monsters on a cleared board and checks what they do in their turn, when hit and
 * when they die. Monsters are made either from a class name with attributes, which keeps the
 * numbers in the test, or from a configured id. The role stands alone at row 1, column 1 with 20
 * health, and the tests call TurnEffect on chosen monsters themselves, so that others don't act in
 * between. Hit deals damage from afar, while Move sends the role through a real turn; several
 * effects depend on which of the two killed the monster.
 */
#include <limits>
#include <numeric>

#include "game/data/ids/CardIds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CrystalColors.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/items/BaseFood.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/TurnTempData.h"
#include "game/rules/tags/TagIds.h"
#include "tests/rules/BoardFixture.h"

namespace duskvale {
namespace {

using engine::Json;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// Builds a tag in the form that monster attributes expect: by default for 3 turns and without
// parameters.
Json Tag(const std::string& id, int turns = 3, const std::string& params = "") {
    return {{"tagId", id}, {"turnCount", turns}, {"initParam", params}};
}

class MonstersTest : public BoardTest {
  protected:
    void SetUp() override {
        Start();
        // Clears what Start dealt and leaves the role at this cell, on which all positions in the
        // tests rest.
        Empty({1, 1});
    }
    // A hit by the role that nothing weakens.
    void Hit(const CardPtr& card, int damage, ChangeWay way = ChangeWay::Space) {
        // Harm is a negative change. The way defaults to Space, a blow from a distance, so the
        // role doesn't step into the cell of the one it kills.
        card->ValChange({Me(), -damage, Me(), ChangeType::Soul, NatureType::None, way});
        Redraw();
    }
    static std::vector<MonsterPtr> Of(int id) {
        return Run().GetMonsters([id](const BaseMonster& monster) { return monster.Id() == id; });
    }
};

TEST_F(MonstersTest, SomeAttackByThemselves) {
    // Stands right beside the role and takes 3 of its 20 health. The second one touches only the
    // corner, so its 5 must not count.
    const MonsterPtr wolf = Monster({1, 2}, "AttackAheadMonster", {{"val", {3}}, {"addTag", {Tag("ZhongDu")}}});
    Monster({2, 2}, "AttackAheadMonster", {{"val", {5}}});
    wolf->TurnEffect();
    Run().GetBaseData({2, 2})->TurnEffect();
    EXPECT_EQ(Me()->nowHp, 17) << "not across a corner";
    EXPECT_TRUE(Me()->HasTag(TagIds::ZhongDu));

    const MonsterPtr archer =
        Monster({3, 3}, "RemoteMonster", {{"val", {1}}, {"attackCd", {3}}, {"hurtValConfig", {{{"val", 2}}}}});
    std::vector<int> hp;
    // With a cooldown of 3 the archer shoots in turns 3 and 6, for the 2 of hurtValConfig and not
    // for its own value of 1: 17 becomes 15, then 13.
    for (int turn = 0; turn < 6; ++turn) {
        archer->TurnEffect();
        hp.push_back(Me()->nowHp);
    }
    EXPECT_THAT(hp, ElementsAre(17, 17, 15, 15, 15, 13));
}

TEST_F(MonstersTest, AMasterIsTwoAndAHalfTimesAsStrong) {
    const MonsterPtr monster = Monster({2, 2}, 7);
    constexpr int most = std::numeric_limits<int>::max();
    // Halves go to the even neighbour: 3 gives 7.5 and becomes 8, 5 gives 12.5 and becomes 12. A
    // result too large for an int stops at the largest int instead of wrapping round.
    for (const auto& [before, after] : {std::pair{3, 8}, {5, 12}, {most / 2, most}}) {
        monster->val = before;
        monster->ChangeToSuper();
        EXPECT_EQ(monster->val, after);
    }
}

TEST_F(MonstersTest, SomeDoNotStayAsTheyAre) {
    // Equal minimum and maximum make the random number of turns certain, here and in the next
    // line.
    Monster({0, 0}, "GrowthMonster", {{"val", {1}}, {"minTurn", {2}}, {"maxTurn", {2}}, {"growId", {Stumpling}}});
    Monster({0, 1}, "AutoDeadMonster", {{"val", {4}}, {"minTurn", {2}}, {"maxTurn", {2}}});
    const MonsterPtr mud = Monster({0, 2}, "RandomValMonster", {{"val", {4}}, {"minHurt", {2}}, {"maxHurt", {3}}});
    for (int turn = 0; turn < 2; ++turn) {
        // Looks each cell up anew, since a monster may have been replaced. Two turns are the
        // limit: after them the middle cell is empty, and a third would call through a null
        // pointer.
        for (int col = 0; col < 3; ++col) Run().GetBaseData({0, col})->TurnEffect();
    }
    EXPECT_EQ(Run().GetBaseData({0, 0})->Id(), Stumpling);
    EXPECT_EQ(Run().GetBaseData({0, 1}), nullptr);
    EXPECT_THAT(mud->GetFinalVal(), testing::AnyOf(2, 3));
}

TEST_F(MonstersTest, AnotherTakesThePlaceOfOneThatWasKilledButNotOfOneThatWasSteppedOn) {
    // Shared by both cases, so that only the way of dying differs.
    const Json attributes = {{"val", {2}}, {"growId", {Stumpling}}, {"effectName", {"replaceInCard:#00FF00"}}};
    Hit(Monster({0, 1}, "DeadCallMonster", attributes), 2);
    ASSERT_TRUE(Run().GetBaseData({0, 1}));
    EXPECT_EQ(Run().GetBaseData({0, 1})->Id(), Stumpling);
    Monster({1, 2}, "DeadCallMonster", attributes);
    // Stepping on it kills it too, but the role then needs the cell, so the count below stays at
    // the one from the first case.
    Move(MoveDir::Right);
    EXPECT_EQ(Me()->Pos(), (Cell{1, 2}));
    EXPECT_THAT(Of(Stumpling), SizeIs(1));
}

TEST_F(MonstersTest, DeathsThatDoMore) {
    // Poison for its neighbours.
    const MonsterPtr beside = Monster({0, 1}, 5);
    const MonsterPtr across = Monster({1, 1 + 2}, 5);
    Hit(Monster({0, 2}, "LangZhuHuaMonster", {{"val", {3}}, {"hurtRate", {50}}, {"hurtTurn", {2}}}), 3);
    ASSERT_TRUE(beside->HasTag(TagIds::ZhongDu));
    // 50 percent of 3 is 1.5, which becomes 2.
    EXPECT_EQ(beside->GetTag(TagIds::ZhongDu)->GetVal(), 2) << "half of 3, rounded up";
    EXPECT_FALSE(across->HasTag(TagIds::ZhongDu));
    // Strength for its friends.
    Hit(Monster({3, 0}, "ChangeMonsterValWhenDie", {{"val", {3}}, {"mId", {Stumpling}}, {"changeVal", {2}}}), 3);
    // The survivor gains the 2 of changeVal, from 5 to 7, because it is of the kind named in mId.
    EXPECT_EQ(across->GetFinalVal(), 7);
    // A card for its killer, and one less.
    Hit(Monster({3, 0}, "HandCardMonster", {{"val", {3}}, {"pro", {1.0}}, {"cardId", {17}}}), 3);
    EXPECT_THAT(Me()->handCards, SizeIs(1));
    // The card in the hand is not of the listed type, so it stays although up to two could be
    // destroyed.
    Hit(Monster({3, 0}, "DestroyHandCardMonster", {{"val", {3}}, {"types", {{5}}}, {"count", {2}}}), 3);
    EXPECT_THAT(Me()->handCards, SizeIs(1)) << "only magic";
    // An empty list of types means any card. The count of 2 may exceed the hand: the single card
    // goes and nothing else happens.
    Hit(Monster({3, 0}, "DestroyHandCardMonster", {{"val", {3}}, {"types", {Json::array()}}, {"count", {2}}}), 3);
    EXPECT_THAT(Me()->handCards, IsEmpty());
    // A curse for a fellow, and charms for the killer.
    Hit(Monster({3, 0}, "ZuZhouZhiZhong", {{"val", {3}}, {"tagId", {{Tag("YuanHen", 0)}}}}), 3);
    EXPECT_THAT(Run().GetMonsters([](const BaseMonster& monster) { return monster.HasTag(TagIds::YuanHen); }),
                SizeIs(1));
    Hit(Monster({3, 0}, "MeiYaoHuaMonster", {{"val", {3}}, {"pro", {1.0}}, {"addTags", {{Tag("XuanYun", 1)}}}}), 3);
    EXPECT_TRUE(Me()->HasTag(TagIds::XuanYun));
}

TEST_F(MonstersTest, SlimesSplitDownToTheSmallest) {
    const int slime = 8;
    const MonsterPtr whole = Monster({1, 2}, "RuanNiMonster", {{"val", {8}}, {"divide", {3}}, {"valSub", {2}}});
    EXPECT_EQ(whole->GetFinalVal(), 8);
    std::vector<int> values;
    // The start parameter says how many divisions are left. Each one already used up costs valSub:
    // 8 for the whole, then 6, 4 and 2.
    for (int left = 3; left > 0; --left) {
        values.push_back(NewMonster("RuanNiMonster", {{"val", {8}}, {"divide", {3}}, {"valSub", {2}}}, {.init = {left}})
                             ->GetFinalVal());
    }
    EXPECT_THAT(values, ElementsAre(6, 4, 2));

    const MonsterPtr green = Monster({2, 2}, 4, slime);
    Hit(green, 99);
    // Keeps its own list of the two halves, because hitting them changes the board that Of
    // searches. They are the smallest size and leave nothing behind.
    const std::vector<MonsterPtr> parts = Of(slime);
    ASSERT_THAT(parts, SizeIs(2));
    for (const MonsterPtr& part : parts) Hit(part, 99);
    EXPECT_THAT(Of(slime), IsEmpty());
}

TEST_F(MonstersTest, SmallYellowSlimesMerge) {
    const int yellow = 81;
    // The parameter 2 makes small ones. Two of them side by side join when one takes its turn, and
    // the result has the value of a whole slime, in the cell of the one that acted.
    for (int col : {2, 3}) Put(CardFactory::CreateMonster(yellow, 1, {2}), {2, col});
    const int whole = CardFactory::CreateMonster(yellow)->GetFinalVal();
    Run().GetBaseData({2, 2})->TurnEffect();
    ASSERT_THAT(Of(yellow), SizeIs(1));
    EXPECT_EQ(Of(yellow)[0]->GetFinalVal(), whole);
    EXPECT_EQ(Of(yellow)[0]->Pos(), (Cell{2, 2}));

    // They do so where the role is still seen, though it has been moved away.
    const ViewPtr role = Board().GetRoleCardView(Me());
    Empty({1, 1});
    Run().RemoveCard(Me());
    Run().AddCard(Me(), {3, 3});
    // Placed straight into the run at the cells where the role was last drawn. If merging picked
    // its view by place instead of by card, it would hide or take over the role's.
    for (int col : {1, 2}) Run().AddCard(CardFactory::CreateMonster(yellow, 1, {2}), {1, col});
    Run().GetBaseData({1, 1})->TurnEffect();
    ASSERT_THAT(Of(yellow), SizeIs(1));
    EXPECT_EQ(role->c, Me());
    EXPECT_TRUE(role->isShow);
}

TEST_F(MonstersTest, ADrainerGivesBackWhatItTook) {
    const MonsterPtr drainer = Monster({3, 3}, "ShiMo", {{"val", {3}}, {"stealVal", {2}}});
    // Takes 2 in each of three turns, from 20 down to 14. Its death returns the whole 6, so it has
    // to remember the sum.
    for (int turn = 0; turn < 3; ++turn) drainer->TurnEffect();
    EXPECT_EQ(Me()->nowHp, 14);
    Hit(drainer, 3);
    EXPECT_EQ(Me()->nowHp, 20);
}

TEST_F(MonstersTest, ATreeBurnsEverybodyAroundIt) {
    const MonsterPtr neighbour = Monster({2, 3}, 9);
    // Shares group 3 with the tree and is spared, both from the harm and from the fire.
    const MonsterPtr kin = Monster({3, 2}, "NormalMonster", {{"val", {9}}}, {.group = 3});
    const MonsterPtr tree =
        Monster({2, 2}, "BaoZhaShu", {{"val", {3}}, {"rate", {1.0}}, {"hurtVal", {4}}}, {.group = 3});
    tree->TurnEffect();
    EXPECT_TRUE(tree->isDead);
    // The role stands at a corner of the tree, so the blast reaches diagonals too: 20 - 4 = 16,
    // and 9 - 4 = 5 for the neighbour.
    EXPECT_EQ(Me()->nowHp, 16);
    EXPECT_EQ(neighbour->GetFinalVal(), 5);
    EXPECT_EQ(kin->GetFinalVal(), 9);
    EXPECT_TRUE(Me()->HasTag(TagIds::RanShao) && neighbour->HasTag(TagIds::RanShao) && !kin->HasTag(TagIds::RanShao));
}

TEST_F(MonstersTest, ThreeApesMakeABiggerOne) {
    const int small = 33, big = 34, king = 35;
    for (int col : {0, 1, 2}) Monster({3, col}, 3, small);
    Run().GetBaseData({3, 0})->TurnEffect();
    EXPECT_THAT(Of(small), IsEmpty());
    ASSERT_THAT(Of(big), SizeIs(1));
    // The three in a row become one in the cell of the middle one, although the leftmost took the
    // turn.
    EXPECT_EQ(Of(big)[0]->Pos(), (Cell{3, 1}));

    // Without bananas to steal, the small ones throw something else.
    const MonsterPtr ape = Monster({0, 0}, "XiaoYuanDunDun", {{"val", {3}}, {"addHurt", {2}}, {"attackRate", {1.0}}});
    ape->TurnEffect();
    EXPECT_EQ(Me()->nowHp, 18);
    // The id makes it a banana; the ape looks for that in the hand, not for any food.
    const NormalCardPtr banana = Card("BaseFood", {{"val", {4}}}, CardType::Food, 0, CardIds::XiangJiao);
    Run().AddToHand(Me(), banana);
    ape->TurnEffect();
    EXPECT_THAT(Me()->handCards, IsEmpty());
    // The stolen banana adds its value, 3 + 4 = 7, and replaces the throw, so the role's health
    // stays as it was.
    EXPECT_EQ(ape->GetFinalVal(), 7);
    EXPECT_EQ(Me()->nowHp, 18);

    const MonsterPtr lord = Monster({0, 3}, 9, king);
    // Putting this kind on the board is enough to register it as the boss of the run.
    EXPECT_EQ(Run().bossCard, lord);
}

TEST_F(MonstersTest, GiversAndTakers) {
    // Coins, with a share for the killer.
    Me()->AddCoins(5);
    const MonsterPtr imp =
        Monster({3, 3}, "DaiZhongXiaoGui",
                {{"val", {2}}, {"turnCount", {2}}, {"stealNum", {3}}, {"giveNumMin", {4}}, {"giveNumMax", {5}}});
    // The theft needs two turns, so the first one leaves the 5 coins alone and the second takes 3.
    imp->TurnEffect();
    EXPECT_EQ(Me()->coins, 5);
    imp->TurnEffect();
    EXPECT_EQ(Me()->coins, 2);
    Hit(imp, 2);
    // The upper bound is not included: between 4 and 5 only 4 can be drawn, which makes 2 + 4 = 6.
    EXPECT_EQ(Me()->coins, 6);
    // Food that the glutton finds beside it.
    Put(Card("BaseFood", {{"val", {3}}}, CardType::Food), {3, 2});
    const MonsterPtr glutton = Monster({3, 3}, "TieZui", {{"val", {2}}});
    glutton->TurnEffect();
    // The glutton's 2 grows by the food's 3, and the cell of the food is left empty.
    EXPECT_EQ(glutton->GetFinalVal(), 5);
    EXPECT_EQ(Run().GetBaseData({3, 2}), nullptr);
    // Presents for right answers: each kind once, then any card.
    for (int cards : {1, 2}) {
        Hit(Monster({0, 3}, "ChengDaShi", {{"val", {1}}}, {.init = {5}}), 1);
        ASSERT_THAT(Me()->handCards, SizeIs(cards));
    }
    EXPECT_EQ(Me()->handCards[0]->Id(), CardIds::LieZhiZhaYao);
}

TEST_F(MonstersTest, AGuardBansMagicWhileItLives) {
    const MonsterPtr guard = Monster({3, 3}, "JuXiangShouWei", {{"val", {2}}, {"maxCount", {1}}});
    // Tries a spell that gives armour for half the health. Health is set to 10 each time, so 5
    // means that it worked and 0 that it was banned.
    const auto ward = [this] {
        Me()->nowHp = 10;
        Use(Card("magic.FuWenJiaGuMagic", {{"pro", {0.5}}}, CardType::Magic));
        return Me()->armor;
    };
    EXPECT_EQ(ward(), 0);
    // Keeps the state with the living guard, to which RecoverStep returns below.
    Run().AddHistory();
    Hit(guard, 2);
    EXPECT_THAT(Me()->handCards, SizeIs(1)) << "a magic dagger";
    EXPECT_EQ(ward(), 5);
    Run().RecoverStep(1);
    Redraw();
    // Armour from the earlier spell must not pass for a new success.
    Me()->armor = 0;
    // Undoing the death has to bring the ban back along with the guard.
    EXPECT_EQ(ward(), 0) << "an undone death";
}

TEST_F(MonstersTest, TheBoarKeeperIsAsStrongAsHisBoarsAreMany) {
    const int boar = 2;
    Monster({0, 0}, 1, boar);
    Monster({0, 1}, 1, boar);
    const MonsterPtr keeper = Monster({3, 3}, "YeZhuRen", {{"val", {5}}, {"addHurt", {2}}});
    // The keeper adds 2 for each boar to his own 5: 9 with two, 7 with one. The value follows the
    // board, without a turn in between.
    EXPECT_EQ(keeper->GetFinalVal(), 9);
    Hit(Run().GetBaseData({0, 0}), 1);
    EXPECT_EQ(keeper->GetFinalVal(), 7);
}

TEST_F(MonstersTest, BossesOfTheForest) {
    // The witch: life from empty hands, else a card; crystals hurt her.
    const MonsterPtr witch =
        Monster({3, 3}, "ZuZhouNvWu",
                {{"val", {9}}, {"hurt", {2}}, {"maxHp", {10}}, {"cardCd", {1}}, {"crystalHurt", {3}}}, {.id = 30});
    // With nothing to take from the hand she drains 2 health and adds it to herself, 9 + 2 = 11.
    witch->TurnEffect();
    EXPECT_EQ(Me()->nowHp, 18);
    EXPECT_EQ(witch->GetFinalVal(), 11);
    Run().AddToHand(Me(), Card("prop.MiJi", Json::object()));
    witch->TurnEffect();
    // The card is lost instead of health, so one turn costs the one or the other.
    EXPECT_THAT(Me()->handCards, IsEmpty());
    EXPECT_EQ(Me()->nowHp, 18);
    EM::Send(CrystalCombineData{"000", true});
    // Three less than 11, from the message alone and without a turn.
    EXPECT_EQ(witch->GetFinalVal(), 8);

    // The orc chief marks in one turn and strikes in the next.
    Empty({1, 1});
    const MonsterPtr orc = Monster({3, 3}, "ShouRenTouLing", {{"val", {90}}, {"attackVal", {"1"}}});
    int struck = 0;
    for (int turn = 0; turn < 12; ++turn) {
        Me()->nowHp = 20;
        // The marks must be read before the turn, since the turn strikes those cells and sets new
        // marks at once. Health is reset each round, so that every blow shows as 19.
        const std::vector<Decoration> marks = orc->Decorations();
        const bool isMarked = std::any_of(marks.begin(), marks.end(),
                                          [](const Decoration& mark) { return mark.at == RoleCard::Me->Pos(); });
        orc->TurnEffect();
        EXPECT_EQ(Me()->nowHp, isMarked ? 19 : 20);
        EXPECT_THAT(orc->Decorations(), testing::Not(IsEmpty()));
        struck += isMarked;
    }
    // Proves that the role was struck at least once; otherwise the loop could pass without testing
    // a single blow.
    EXPECT_GT(struck, 0);

    // The soul machine turns up beside the role, charges and discharges.
    Empty({1, 1});
    // Fills the whole board, so that the machine can come near the role only by changing places
    // and each cell holds somebody whom the discharge can hurt.
    for (int cell = 0; cell < 16; ++cell) {
        if (!Run().GetBaseData({cell / 4, cell % 4})) Monster({cell / 4, cell % 4}, 99);
    }
    Run().RemoveCard(Run().GetBaseData({3, 3}));
    const MonsterPtr machine = Monster({3, 3}, "LingHunJiXie", {{"val", {9}}, {"hurtHp", {2}}});
    // Where it goes and when it charges may take several turns. The limit keeps a machine that
    // never charges from hanging the test.
    for (int turn = 0; turn < 100 && machine->Decorations().empty(); ++turn) machine->TurnEffect();
    EXPECT_EQ(std::abs(machine->row - 1) + std::abs(machine->col - 1), 1);
    machine->TurnEffect();
    EXPECT_THAT(machine->Decorations(), IsEmpty());
    const std::vector<int> left = Values();
    // The sum before the discharge is 14 monsters of 99, the machine's 9 and the role's 20.
    // Anything lower shows that somebody was hurt, whoever it was.
    EXPECT_LT(std::accumulate(left.begin(), left.end(), 0), 14 * 99 + 9 + 20);

    // A player who pays for going on does not meet the blow that was meant for him before.
    for (int turn = 0; turn < 100 && machine->Decorations().empty(); ++turn) machine->TurnEffect();
    ASSERT_THAT(machine->Decorations(), testing::Not(IsEmpty()));
    // The end of a run drops the stored charge, so the next turn must leave all values alone.
    EM::Send(RunOver{});
    EXPECT_THAT(machine->Decorations(), IsEmpty());
    const std::vector<int> before = Values();
    machine->TurnEffect();
    // Order is ignored, because the machine may still change places.
    EXPECT_THAT(Values(), testing::UnorderedElementsAreArray(before));
}

TEST_F(MonstersTest, TwoInsectsDoNotMarkTheSamePlace) {
    const MonsterPtr a = Monster({3, 2}, "JuXingFeiChong", {{"val", {50}}, {"attackVal", {1}}});
    // Each could pick the same target as the first, but they share the marks of the turn and so
    // have to differ.
    const MonsterPtr b = Monster({3, 3}, "JuXingFeiChong", {{"val", {50}}, {"attackVal", {1}}});
    for (int turn = 0; turn < 20; ++turn) {
        a->TurnEffect();
        b->TurnEffect();
        ASSERT_THAT(a->Decorations(), SizeIs(1));
        ASSERT_THAT(b->Decorations(), SizeIs(1));
        EXPECT_NE(a->Decorations()[0].at, b->Decorations()[0].at);
        // Ends the turn for the shared notes. Without it the marks of all earlier turns would stay
        // taken.
        TurnTempData::Clear();
    }
    // The first turn only marks, so 19 blows of 1 follow from each insect. Every one lands on the
    // role or on one of the two, so the losses of all three together make 38.
    EXPECT_EQ((50 - a->GetFinalVal()) + (50 - b->GetFinalVal()) + (20 - Me()->nowHp), 2 * 19);
}

TEST_F(MonstersTest, NobodyWaitsForTheSpiderQueensWeb) {
    struct SlowWeb : Picture {
        SlowWeb() { Board().Use(this); }
        ~SlowWeb() override { Board().Use(nullptr); }
        CountDown DrawReplace(const ViewPtr&, const CardPtr&, engine::Color, bool) override {
            // A picture that isn't finished at once, unlike the drawing that the other tests get.
            // The turn has to go on without it.
            return CountDown::Start(1);
        }
    };
    const SlowWeb picture;
    // The views have to be set up again once another picture is in use.
    Board().ResetRolesView();
    const MonsterPtr queen =
        Monster({3, 3}, "ALaMaSu", {{"val", {20}}, {"rateSpider", {1.0}}, {"cd", {0}}}, {.id = 29});
    Monster({1, 2}, 5);
    EXPECT_TRUE(queen->TurnEffect().IsFinished());
    EXPECT_THAT(Of(21), SizeIs(1)) << "it is there, whether it can be seen yet or not";
}

TEST_F(MonstersTest, TheSpiderQueenFeelsTheDeathOfHerYoung) {
    const int spiderling = 21;
    // A cooldown of 1 lets the first turn pass without a web; the second turns the monster beside
    // the role into a spiderling.
    const MonsterPtr queen = Monster({3, 3}, "ALaMaSu", {{"val", {20}}, {"rateSpider", {1.0}}, {"cd", {1}}},
                                     {.id = 29, .rank = MonsterType::Boss});
    Run().bossCard = queen;
    Monster({1, 2}, 5);
    queen->TurnEffect();
    EXPECT_THAT(Of(spiderling), IsEmpty());
    queen->TurnEffect();
    ASSERT_THAT(Of(spiderling), SizeIs(1));
    const MonsterPtr young = Of(spiderling)[0];
    // Read while the young one lives. Stepping on it costs the role this much health, and the
    // queen loses the same amount.
    const int value = young->GetFinalVal();
    Move(MoveDir::Right);
    EXPECT_TRUE(young->isDead);
    EXPECT_EQ(Me()->nowHp, 20 - value);
    EXPECT_EQ(queen->GetFinalVal(), 20 - value);

    // What she gives while she talks is part of the run: her talk is not heard when it is played again.
    EM::Send(BossActionAlamasu::Name);
    EXPECT_THAT(Me()->Crystals(), ElementsAre(CrystalColors::Red));
    // The gift was recorded as the latest action, so it can be replayed without the message that
    // caused it.
    const PlayerAction gift = Run().actions.All().back();
    TurnFlow::Close();
    // A fresh run with no crystals, so that the red one at the end can come only from the replayed
    // action.
    Start();
    ASSERT_THAT(Me()->Crystals(), IsEmpty());
    TurnFlow::Replay({gift});
    // Replay only hands the action over; a few idle frames carry it out.
    for (int frame = 0; frame < 3; ++frame) TurnFlow::Idle();
    EXPECT_THAT(Me()->Crystals(), ElementsAre(CrystalColors::Red));
}

}  // namespace
}  // namespace duskvale
