/*
 * Lays out small boards around a family of monsters and drives them by hand, calling TurnEffect
 * and TurnOver on a monster or striking it with Hit, and then reads values, tags and cells.
 * Attributes come from the tests, so the expected numbers can be worked out from them. Several
 * tests save the board with AddHistory, act, and go back with RecoverStep, to see that what a
 * monster has hidden, changed or found is restored with it. Monsters that act after such a step
 * are fetched from the run again instead of through older pointers.
 */
#include "game/data/ids/CardIds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/tags/TagIds.h"
#include "tests/rules/BoardFixture.h"

// Monsters that live, and fight, as families.
namespace duskvale {
namespace {

using engine::Json;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

constexpr int fire = 3, blueFlame = 4, beta = 5, dark = 6;

class FamiliesTest : public BoardTest {
  protected:
    void SetUp() override {
        Start();
        // The role starts at {1, 1}, so the cells beside it are {0, 1}, {1, 0}, {1, 2} and {2, 1}.
        Empty({1, 1});
    }
    void Hit(const CardPtr& card, int damage) {
        card->ValChange({Me(), -damage, Me(), ChangeType::Soul, NatureType::None, ChangeWay::Space});
        Redraw();
    }
    static std::vector<MonsterPtr> Of(int id) {
        return Run().GetMonsters([id](const BaseMonster& monster) { return monster.Id() == id; });
    }
    void Fill(int value) {
        // Cell 6, for example, is row 1, column 2. Taken cells are skipped, so the role and cards
        // placed earlier stay.
        for (int cell = 0; cell < 16; ++cell) {
            const Cell at{cell / 4, cell % 4};
            if (!Run().GetBaseData(at)) Run().AddCard(NewMonster("NormalMonster", {{"val", {value}}}, Kind()), at);
        }
        Redraw();
    }
};

TEST_F(FamiliesTest, TheBlueFlameFreezesAndGivesItsStrength) {
    const MonsterPtr plain = Monster({3, 2}, 5);
    const MonsterPtr far = Monster({0, 2}, 5);
    // Both stand beside {3, 2}, so either alone is enough to keep it frozen; {0, 2} is beside
    // neither.
    const MonsterPtr first = Monster({3, 3}, "LanYanShiCong", {{"val", {3}}}, {.group = blueFlame});
    const MonsterPtr second = Monster({3, 1}, "LanYanShiCong", {{"val", {3}}}, {.group = blueFlame});
    EXPECT_TRUE(plain->HasTag(TagIds::DongJie));
    EXPECT_FALSE(far->HasTag(TagIds::DongJie) || first->HasTag(TagIds::DongJie));
    Hit(first, 3);
    EXPECT_TRUE(plain->HasTag(TagIds::DongJie)) << "the other one still stands there";
    // The tag itself is kept to compare pointers: it must stay the same object and not be taken
    // off and put on again.
    const TagPtr frost = plain->GetTag(TagIds::DongJie);
    Hit(Monster({2, 1}, 5), 5);
    EXPECT_EQ(plain->GetTag(TagIds::DongJie), frost) << "others come and go beside it";
    Hit(second, 3);
    EXPECT_FALSE(plain->HasTag(TagIds::DongJie));

    const MonsterPtr kin = Monster({0, 0}, "NormalMonster", {{"val", {3}}}, {.group = blueFlame});
    // It has a value of 1 and dies of the blow, which gives addVal to its kin; the monster of
    // value 5 outside the family gets nothing.
    Hit(Monster({3, 3}, "LanYanJingLing", {{"val", {1}}, {"addVal", {2}}}, {.group = blueFlame}), 1);
    EXPECT_EQ(kin->GetFinalVal(), 3 + 2) << "as its text says";
    EXPECT_EQ(far->GetFinalVal(), 5);
}

TEST_F(FamiliesTest, OnesStrengthDoesNotSaveAnotherFromTheSameBlow) {
    const auto spirit = [this](Cell cell) {
        return Monster(cell, "LanYanJingLing", {{"val", {1}}, {"addVal", {2}}}, {.group = blueFlame});
    };
    const MonsterPtr first = spirit({3, 3}), second = spirit({3, 1});
    const MonsterPtr kin = Monster({0, 0}, "NormalMonster", {{"val", {3}}}, {.group = blueFlame});
    // One after the other, the first death would raise the second spirit from 1 to 3, and a blow
    // of 1 would leave it alive.
    Volley::AtOnce([&] {
        for (const MonsterPtr& struck : {first, second}) Hit(struck, 1);
    });
    EXPECT_TRUE(first->isDead);
    EXPECT_TRUE(second->isDead);
    EXPECT_EQ(kin->GetFinalVal(), 3 + 2 + 2) << "who was not struck gets the strength of both";
}

// The role follows the safe way over the lava, and the board comes back.
TEST_F(FamiliesTest, TheLordsLavaTakesTheBoardAndGivesItBack) {
    Fill(5);
    const CardPtr corner = Run().GetBaseData({3, 3});
    // Cooldowns of 99 hold back his first two skills and 0 leaves the third free, so the turns
    // below bring the lava.
    const MonsterPtr lord = NewMonster("LanYanLingZhu",
                                       {{"val", {50}},
                                        {"skillHurt", {3}},
                                        {"skillCd1", {99}},
                                        {"skillCd2", {99}},
                                        {"skillCd3", {0}},
                                        {"skill2MaxCount", {3}},
                                        {"skill3MaxStep", {2}}},
                                       {.id = 45, .group = blueFlame, .rank = MonsterType::Boss});
    Run().ReplaceCard(corner, lord);
    Redraw();
    const std::vector<int> before = Values();
    const auto turn = [&] {
        lord->TurnEffect();
        lord->TurnOver();
        Redraw();
    };
    const auto isLava = [] {
        return Run().GetNormalCards([](const NormalCard& card) { return card.DataType() == CardType::Floor; }).size();
    };
    for (int i = 0; i < 50 && isLava() == 0; ++i) turn();
    EXPECT_EQ(isLava(), 15u);
    EXPECT_THAT(Run().GetMonsters(), IsEmpty());
    EXPECT_EQ(Run().GetCardByDataId(lord->dataId), lord) << "he goes on acting";

    // Saved while the lava lies, so that the step back below returns to this point and not to the
    // plain board.
    Run().AddHistory();
    turn();
    EXPECT_EQ(Me()->nowHp, 17) << "standing still is not the way";
    EXPECT_EQ(isLava(), 0u);
    EXPECT_EQ(Values()[0], before[0]);
    EXPECT_EQ(Run().GetBaseData({3, 3}), lord);
    EXPECT_THAT(Run().GetBaseData(), SizeIs(16));

    // Undone, the lava is there again with everything beneath it.
    Hit(Run().GetBaseData({0, 0}), 5);
    // The blow on {0, 0} came after the saved point, so it is undone too; the last line would
    // otherwise not find the 5 that was there before.
    Run().RecoverStep(1);
    Redraw();
    EXPECT_EQ(isLava(), 15u);
    // Looked up by dataId, since he is in no cell while the lava lies, and the older pointer may
    // not be the one that the run now holds.
    const CardPtr again = Run().GetCardByDataId(lord->dataId);
    again->TurnEffect();
    again->TurnOver();
    Redraw();
    EXPECT_EQ(Values()[0], before[0]);
}

TEST_F(FamiliesTest, TheWeakerTheLordTheMoreLinesHeBlasts) {
    // Two sizes show that the number of lines follows the share of strength left and not the value
    // itself.
    for (const int value : {15, 90}) {
        std::vector<std::size_t> lines;
        for (const int thirds : {3, 2, 1}) {
            const MonsterPtr lord = NewMonster(
                "LanYanLingZhu",
                {{"val", {value}}, {"skillCd1", {99}}, {"skillCd2", {0}}, {"skillCd3", {99}}, {"skill2MaxCount", {3}}},
                {.id = 45, .group = blueFlame, .rank = MonsterType::Boss});
            Put(lord, {3, 3});
            // With 90 and thirds 2 this is -30, which leaves 60, two thirds of his strength; with
            // 15 it leaves 10.
            lord->extraVal = -value * (3 - thirds) / 3;
            const auto announced = [&lord] { return engine::ToJson(*lord)["sn"].size(); };
            for (int turn = 0; turn < 50 && announced() == 0; ++turn) lord->TurnEffect();
            lines.push_back(announced());
            Run().RemoveCard(lord);
        }
        EXPECT_THAT(lines, ElementsAre(1, 2, 3)) << value;
    }
}

TEST_F(FamiliesTest, TheBetaFamilyHelpsItsOwn) {
    const MonsterPtr mage =
        Monster({3, 3}, "BeiTaFaShi", {{"val", {3}}, {"turn", {3}}, {"hurt", {4}}}, {.group = beta});
    std::vector<int> hp;
    for (int turn = 0; turn < 4; ++turn) {
        mage->TurnEffect();
        hp.push_back(Me()->nowHp);
    }
    // With turn 3 the blow of 4 falls on the third of the four turns only.
    EXPECT_THAT(hp, ElementsAre(20, 20, 16, 16));
    const MonsterPtr priest = Monster(
        {3, 2}, "BeiTaJiShi", {{"val", {5}}, {"turn", {1}}, {"stealRoleVal", {2}}, {"resumeHp", {2}}}, {.group = beta});
    Hit(priest, 3);
    Hit(mage, 1);
    // The priest stands at 5 - 3 = 2 and the mage at 3 - 1 = 2. The role loses 2 and the priest
    // rises to 4; healing by 2 would bring the mage to 4 as well, but 3 is its limit.
    priest->TurnEffect();
    EXPECT_EQ(Me()->nowHp, 14);
    EXPECT_EQ(priest->GetFinalVal(), 4);
    EXPECT_EQ(mage->GetFinalVal(), 3) << "never above its own value";

    Me()->tags.Clear();
    Hit(Monster({0, 0}, "BeiTaYiShu", {{"val", {1}}, {"tagCount", {2}}, {"tagTurn", {3}}}, {.group = beta}), 1);
    EXPECT_GE(Me()->tags.size(), 1u);
}

TEST_F(FamiliesTest, AChefsSeasoningNeverHurtsWhoStays) {
    const MonsterPtr kin = Monster({0, 0}, "NormalMonster", {{"val", {3}}}, {.group = beta});
    const NormalCardPtr food = Put(Card("BaseFood", {{"val", {3}}}, CardType::Food), {0, 1});
    const MonsterPtr chef =
        Monster({3, 3}, "WangGongDaChu", {{"val", {3}}, {"buffVal", {2}}, {"foodAddVal", {4}}}, {.group = beta});
    // Seasoned by the chef: 3 + 2 for the monster and 3 + 4 for the food.
    EXPECT_EQ(kin->GetFinalVal(), 5);
    EXPECT_EQ(food->GetFinalVal(), 7);
    Hit(kin, 4);
    // A new member changes the family's list while kin stands at 5 - 4 = 1. Taking the 2 off and
    // putting it on again would kill it in between.
    Monster({3, 0}, "NormalMonster", {{"val", {3}}}, {.group = beta});
    EXPECT_FALSE(kin->isDead) << "the list has changed, but not for it";
    EXPECT_EQ(kin->GetFinalVal(), 1);
    // Raised to 3, so that it outlives the loss of 2 when the chef dies.
    kin->ValChange({nullptr, 2, kin});
    Hit(chef, 99);
    EXPECT_EQ(kin->GetFinalVal(), 1);
    EXPECT_EQ(food->GetFinalVal(), 3);
}

TEST_F(FamiliesTest, WhoHurtsThePrincessMeetsHerGuards) {
    const int recruit = 52, guard = 57;
    const MonsterPtr princess =
        Monster({3, 3}, "BeiTaGongZhu", {{"val", {20}}, {"callRate", {0.0}}, {"maxGuardCount", {2}}},
                {.id = 58, .group = beta, .rank = MonsterType::Boss});
    // Three recruits against a maxGuardCount of 2, so one must stay a recruit. Only {1, 2} is
    // beside the role; {0, 0} and {2, 2} touch it at a corner.
    for (Cell cell : {Cell{1, 2}, Cell{0, 0}, Cell{2, 2}}) Monster(cell, 3, recruit);
    Hit(princess, 1);
    EXPECT_THAT(Of(guard), SizeIs(2));
    EXPECT_THAT(Of(recruit), SizeIs(1));
    EXPECT_EQ(Me()->nowHp, 20);
    const CardPtr beside = Run().GetBaseData({1, 2});
    ASSERT_EQ(beside->Id(), guard);
    Hit(princess, 1);
    EXPECT_EQ(Me()->nowHp, 20 - beside->GetFinalVal()) << "only who stands beside the role";
}

TEST_F(FamiliesTest, TheQueenHidesUntilHerRealIllusionDies) {
    const int illusion = 64;
    Fill(5);
    const MonsterPtr queen = NewMonster(
        "BeiTaNvWang", {{"val", {30}}, {"minCount", {3}}, {"maxCount", {3}}, {"minTurn", {2}}, {"maxTurn", {2}}},
        {.id = 63, .group = beta, .rank = MonsterType::Boss});
    Run().ReplaceCard(Run().GetBaseData({3, 3}), queen);
    Redraw();
    // With minCount and maxCount at 3 she makes three false illusions besides the real one, four
    // in all, and leaves the board herself.
    queen->TurnOver();
    Redraw();
    ASSERT_THAT(Of(illusion), SizeIs(4));
    EXPECT_THAT(Of(63), IsEmpty());
    const auto isReal = [](const MonsterPtr& monster) { return monster->Pic() == "nvwangjingxiang_zhen"; };
    const std::vector<MonsterPtr> all = Of(illusion);
    ASSERT_EQ(std::count_if(all.begin(), all.end(), isReal), 1);

    Run().AddHistory();
    // The second pass strikes after a step back and must end like the first, which shows that the
    // hidden queen and the covered cards are restored as well.
    for (int attempt = 0; attempt < 2; ++attempt) {
        const std::vector<MonsterPtr> now = Of(illusion);
        Hit(*std::find_if(now.begin(), now.end(), isReal), 999);
        EXPECT_THAT(Of(illusion), IsEmpty());
        ASSERT_THAT(Of(63), SizeIs(1));
        EXPECT_EQ(Of(63)[0]->GetFinalVal(), 25);
        EXPECT_THAT(Run().GetBaseData(), SizeIs(16));
        if (attempt == 1) break;
        Run().RecoverStep(1);
        Redraw();
        EXPECT_THAT(Of(illusion), SizeIs(4));
    }
    // Something else may take her real illusion's place.
    const CardPtr back = Of(63)[0];
    for (int turn = 0; turn < 3; ++turn) back->TurnOver();
    Redraw();
    const std::vector<MonsterPtr> next = Of(illusion);
    ASSERT_THAT(next, SizeIs(4));
    // Her real illusion is replaced and not struck down, so her return cannot wait for its death;
    // her next TurnOver has to bring it.
    Run().ReplaceCard(*std::find_if(next.begin(), next.end(), isReal), CardFactory::CreateMonster(Stumpling));
    back->TurnOver();
    EXPECT_THAT(Of(63), SizeIs(1));
}

TEST_F(FamiliesTest, AChefTakesItsSeasoningBackFromCoveredFood) {
    const NormalCardPtr food = Put(Card("BaseFood", {{"val", {3}}}, CardType::Food), {0, 1});
    Monster({3, 0}, "WangGongDaChu", {{"val", {30}}, {"buffVal", {2}}, {"foodAddVal", {4}}}, {.group = beta});
    const MonsterPtr queen =
        Monster({3, 3}, "BeiTaNvWang",
                {{"val", {90}}, {"minCount", {2}}, {"maxCount", {2}}, {"minTurn", {0}}, {"maxTurn", {0}}},
                {.id = 63, .group = beta, .rank = MonsterType::Boss});
    const auto isReal = [](const MonsterPtr& monster) { return monster->Pic() == "nvwangjingxiang_zhen"; };
    for (int cast = 0; cast < 6; ++cast) {
        queen->TurnOver();
        Redraw();
        const std::vector<MonsterPtr> illusions = Of(64);
        ASSERT_THAT(illusions, SizeIs(3));
        Hit(*std::find_if(illusions.begin(), illusions.end(), isReal), 999);
        Redraw();
        // Food that was covered by an illusion must still have 3 + 4. Seasoning lost on the way
        // would show 3, and given twice 11.
        EXPECT_EQ(food->GetFinalVal(), 7) << "cast " << cast;
    }
}

TEST_F(FamiliesTest, TheSageFightsWithAnswers) {
    const MonsterPtr sage = Monster({3, 3}, "BeiTaZhiZhe", {{"val", {9}}}, {.group = beta});
    const auto answer = [&](int points, bool isRight) {
        AnswerData data;
        data.question.point = points;
        data.isCorrect = isRight;
        data.user = Me();
        EM::Send(data);
        return data.reactions->size();
    };
    EXPECT_EQ(answer(3, true), 1u);
    EXPECT_EQ(sage->GetFinalVal(), 6);
    // A right answer has taken its points from the sage, 9 - 3 = 6. A wrong one hurts the role by
    // 5 and would lift the sage to 11, were it not held at 9.
    answer(5, false);
    EXPECT_EQ(Me()->nowHp, 15);
    EXPECT_EQ(sage->GetFinalVal(), 9) << "not above its own value";
    answer(99, true);
    EXPECT_TRUE(sage->isDead);
    EXPECT_EQ(answer(3, true), 0u) << "nobody reacts, and the quiz ends by itself";
}

TEST_F(FamiliesTest, DirtyBallsGrowAndBurst) {
    const Json growth = {{"val", {2}}, {"turnAdd", {3}}, {"maxVal", {6}}};
    const auto grown = [&](const char* name, Cell cell) {
        const MonsterPtr ball = Monster(cell, name, growth, {.group = dark});
        // The value goes 2, 5, 6, 6, as maxVal stops the second step at 6 instead of 8.
        for (int turn = 0; turn < 4; ++turn) ball->TurnEffect();
        EXPECT_EQ(ball->GetFinalVal(), 6);
        return ball;
    };
    // The blast of one sets off its neighbour, and each bursts once.
    const MonsterPtr target = Monster({3, 3}, 99);
    const MonsterPtr first = grown("ZangZangQiuHuo", {3, 2});
    const MonsterPtr second = grown("ZangZangQiuHuo", {2, 3});
    Hit(first, 99);
    EXPECT_TRUE(second->isDead);
    // Each burst takes 7, which leaves 85; a ball that burst twice would leave 78.
    EXPECT_EQ(target->GetFinalVal(), 99 - 2 * 7);

    Hit(grown("ZangZangQiuLv", {3, 2}), 99);
    EXPECT_EQ(target->GetFinalVal(), 99 - 2 * 7 + 7);

    Put(Card("equip.SwordCard", {{"val", {5}}}, CardType::Equip), {2, 2});
    const NormalCardPtr food = Put(Card("BaseFood", {{"val", {5}}}, CardType::Food), {3, 1});
    Hit(grown("ZangZangQiuAn", {3, 2}), 99);
    // The burst turns equipment dark and takes the neighbouring monster into its family, but
    // leaves food as it is.
    EXPECT_EQ(Run().GetBaseData({2, 2})->Id(), CardIds::AnHeiJian);
    EXPECT_EQ(Run().GetBaseData({3, 1}), food);
    EXPECT_EQ(Run().GetBaseData({3, 3})->SubType(), dark);
}

TEST_F(FamiliesTest, TheRiftIsAsStrongAsAllThatIsDark) {
    const MonsterPtr a = Monster({0, 0}, "NormalMonster", {{"val", {4}}}, {.group = dark});
    const MonsterPtr b = Monster({0, 3}, "NormalMonster", {{"val", {6}}}, {.group = dark});
    Monster({3, 0}, 50);
    const MonsterPtr rift = Monster({3, 3}, "XuKongLieFeng", {{"val", {2}}}, {.id = 73, .group = dark});
    EXPECT_EQ(rift->GetFinalVal(), 12);
    EXPECT_THAT(rift->Decorations(), SizeIs(2));
    Hit(b, 4);
    // The link follows wounds as well as deaths: 2 + 4 + 2 = 8 now, and 2 + 2 = 4 once the other
    // is dead.
    EXPECT_EQ(rift->GetFinalVal(), 8);
    Hit(a, 4);
    EXPECT_EQ(rift->GetFinalVal(), 4);
}

TEST_F(FamiliesTest, ALinkOfTheRiftIsHeardToTearOnce) {
    struct Ears : Picture {
        void PlaySound(const std::string& name, float, bool) override { torn += name == "magic13"; }
        int torn = 0;
    } ears;
    Board().Use(&ears);
    const MonsterPtr first = Monster({0, 0}, "NormalMonster", {{"val", {4}}}, {.group = dark});
    const MonsterPtr second = Monster({0, 3}, "NormalMonster", {{"val", {6}}}, {.group = dark});
    Monster({3, 3}, "XuKongLieFeng", {{"val", {2}}}, {.id = 73, .group = dark});
    Hit(first, 4);
    EXPECT_EQ(ears.torn, 1);
    Redraw();
    // Wounded but alive at 4, it keeps its link, so there is nothing to hear.
    Hit(second, 2);
    EXPECT_EQ(ears.torn, 1);
    Run().AddHistory();
    Hit(second, 4);
    EXPECT_EQ(ears.torn, 2);
    Run().RecoverStep(1);
    Redraw();
    EXPECT_EQ(ears.torn, 2) << "its death was taken back";
    // The ears are a local, so the board must let go of them before the test ends.
    Board().Use(nullptr);
}

TEST_F(FamiliesTest, TheFurnaceMeltsWhatLiesBesideIt) {
    const MonsterPtr furnace =
        Monster({2, 2}, "FeiQiDanLu", {{"val", {9}}, {"allHurt", {1}}, {"subtractVal", {3}}, {"refineTurn", {2}}},
                {.group = dark});
    Hit(furnace, 50);
    // An ordinary blow, even of 50, costs it only allHurt, which is 1.
    EXPECT_EQ(furnace->GetFinalVal(), 8);
    const NormalCardPtr torch = Card("equip.CampfireCard", {{"val", {4}}}, CardType::Equip, 0, CardIds::HuoBa);
    furnace->ValChange({torch, -4, Me()});
    // Struck with the torch it loses subtractVal, 3, and not the 4 of the blow: 8 - 3 = 5.
    EXPECT_EQ(furnace->GetFinalVal(), 5);
    for (Cell cell : {Cell{1, 2}, Cell{3, 2}, Cell{2, 1}}) {
        Put(Card("prop.QuanYuYaoShuiProp", Json::object()), cell);
    }
    EXPECT_THAT(furnace->Decorations(), SizeIs(4));
    Me()->AddTag(TagIds::ZhongDu, 9, true);
    for (int turn = 0; turn < 2; ++turn) furnace->TurnEffect();
    EXPECT_TRUE(Me()->HasTag(TagIds::ZhongDu));
    furnace->TurnEffect();
    EXPECT_FALSE(Me()->HasTag(TagIds::ZhongDu)) << "three props make a pearl";
    EXPECT_THAT(furnace->Decorations(), IsEmpty());
}

TEST_F(FamiliesTest, TheFurnaceDoesNotCountWhatItsFuelHasKilled) {
    const MonsterPtr furnace = Monster({2, 2}, "FeiQiDanLu", {{"val", {9}}, {"subtractVal", {1}}}, {.group = dark});
    furnace->ValChange({Card("equip.CampfireCard", {{"val", {4}}}, CardType::Equip, 0, CardIds::HuoBa), -4, Me()});
    // The ball above bursts, and kills the weak one on the left before its turn comes.
    Monster({1, 2}, "ZangZangQiuHuo", {{"val", {2}}}, {.group = dark});
    const MonsterPtr weak = Monster({2, 1}, 1);
    Put(Card("BaseFood", {{"val", {5}}}, CardType::Food), {2, 3});
    furnace->TurnEffect();
    EXPECT_TRUE(weak->isDead);
    EXPECT_EQ(Me()->nowHp, 19) << "the burst; a fourth point would have made an explosion of the rest";
}

// What the player has found must not depend on whether he takes the step back, or the run is played again.
TEST_F(FamiliesTest, TheFurnaceFindsTheSameAgain) {
    int found = 0;
    for (int furnaces = 0; furnaces < 300; ++furnaces) {
        Empty({1, 1});
        Run().player.fragments.clear();
        const MonsterPtr furnace = Monster({3, 3}, "FeiQiDanLu", {{"val", {9}}, {"subtractVal", {1}}}, {.group = dark});
        furnace->ValChange({Card("equip.CampfireCard", {{"val", {4}}}, CardType::Equip, 0, CardIds::HuoBa), -4, Me()});
        std::set<int> first;
        // Both passes start from the same saved step, the second after going back, so they must
        // have the same luck.
        for (const bool again : {false, true}) {
            Run().AddHistory();
            Run().GetBaseData({3, 3})->TurnEffect();
            if (again) {
                ASSERT_EQ(Run().player.fragments, first);
            } else {
                // Emptied as it is kept, so the second pass collects from nothing.
                first = std::exchange(Run().player.fragments, {});
            }
            Run().RecoverStep(1);
        }
        found += !first.empty();
    }
    // The lower bound makes sure that the comparison was not between empty sets alone; the upper
    // keeps finds rare, below 40 in 300.
    EXPECT_GT(found, 3);
    EXPECT_LT(found, 40);
}

TEST_F(FamiliesTest, VoidGiantsAlwaysFindSomethingToDo) {
    for (const char* name : {"XuKongJianShi", "XuKongXingZhe"}) {
        Empty({1, 1});
        // A full board leaves no free cell, so a giant that calls monsters has to put them in the
        // place of others.
        Fill(99);
        const MonsterPtr giant = NewMonster(name,
                                            {{"val", {50}},
                                             {"attackAHurt", {1}},
                                             {"attackBHurt", {1}},
                                             {"attackBRange", {1}},
                                             {"maxCallMonsterCount", {2}}},
                                            {.id = 82, .group = dark, .rank = MonsterType::Boss});
        Run().ReplaceCard(Run().GetBaseData({1, 2}), giant);
        Redraw();
        Me()->nowHp = 20;
        for (int turn = 0; turn < 60; ++turn) {
            giant->TurnEffect();
            Redraw();
            ASSERT_THAT(Run().GetBaseData(), SizeIs(16)) << name;
        }
        EXPECT_LT(Me()->nowHp, 20) << name;
        EXPECT_TRUE(Me()->HasTag(TagIds::ZuZhou)) << name;
        EXPECT_LE(Of(74).size(), 2u);
        // Sixty turns may have killed the role, and the next giant needs him alive.
        Me()->isDead = false;
    }
}

}  // namespace
}  // namespace duskvale
