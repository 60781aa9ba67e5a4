/*
 * Plays food and prop cards against a small board and checks what becomes of the role, the
 * monsters and the cells. SetUp starts a run and empties the board around {1, 1}; each test then
 * places what it needs and builds its cards from a class name and JSON attributes. The tables of
 * cases share one role, so its values are set back before each case. Achievements arrive in
 * world.reports, once a frame update has let the events through.
 */
#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/items/BaseFood.h"
#include "game/rules/tags/TagIds.h"
#include "tests/rules/BoardFixture.h"

namespace duskvale {
namespace {

using engine::Json;
using testing::AllOf;
using testing::ElementsAre;
using testing::Ge;
using testing::Le;
using testing::SizeIs;

const Json enemies = {{"groupType", 3}, {"remark", "敌人"}};

Json Tag(const std::string& id, int turns = 3) {
    return {{"tagId", id}, {"turnCount", turns}};
}

class ItemsTest : public BoardTest {
  protected:
    void SetUp() override {
        Start();
        Empty({1, 1});
    }
    // Writes the fields directly instead of healing or hurting, so no rule bends the starting
    // values. maxHp is the ceiling for later healing.
    void SetRole(int hp, int armor, int maxHp = 20) {
        Me()->originalMaxHp = maxHp;
        Me()->nowHp = hp;
        Me()->armor = armor;
    }
};

TEST_F(ItemsTest, FoodHealsAndSomeOfItDoesMore) {
    struct Case {
        const char* name;
        Json attributes;
        bool isRoast;
        int armor;
        int hp;
        std::vector<std::string> tags;
    };
    // Each case starts at hp 5 with val 4, so plain healing ends at 9. Honey adds extraHp when
    // there is armour: 5 + 4 + 2 = 11. The carrot purifies only when roasted. The raw mushroom
    // gives its tag and no hp, the roasted one heals without the tag. With purifyCount 1 the
    // grapes remove ZuZhou, which was added first.
    const Case cases[] = {
        {"BaseFood", {{"val", {4}}}, false, 0, 9, {"ZuZhou", "ZhongDu"}},
        {"food.CarrotCard", {{"val", {4}}, {"purifyCount", {5}}}, false, 0, 9, {"ZuZhou", "ZhongDu"}},
        {"food.CarrotCard", {{"val", {4}}, {"purifyCount", {5}}}, true, 0, 9, {}},
        {"food.GrapeCard", {{"val", {4}}, {"purifyCount", {1}}}, false, 0, 9, {"ZhongDu"}},
        {"food.HerbsCard", {{"val", {4}}, {"purifyTags", {{Tag("ZhongDu")}}}}, false, 0, 9, {"ZuZhou"}},
        {"food.HoneyCard", {{"val", {4}}, {"extraHp", {2}}}, false, 0, 9, {"ZuZhou", "ZhongDu"}},
        {"food.HoneyCard", {{"val", {4}}, {"extraHp", {2}}}, false, 1, 11, {"ZuZhou", "ZhongDu"}},
        {"food.HotMeatCard", {{"val", {4}}, {"tags", {{Tag("HuiFu")}}}}, true, 0, 9, {"ZuZhou", "ZhongDu", "HuiFu"}},
        {"food.ExTagFoodCard",
         {{"val", {4}}, {"exTags", {{Tag("FaGuang")}}}},
         false,
         0,
         9,
         {"ZuZhou", "ZhongDu", "FaGuang"}},
        {"food.MushroomCard",
         {{"val", {4}}, {"pro", {1.0}}, {"proTag", {{Tag("LiuXue")}}}},
         false,
         0,
         5,
         {"ZuZhou", "ZhongDu", "LiuXue"}},
        {"food.MushroomCard",
         {{"val", {4}}, {"pro", {1.0}}, {"proTag", {{Tag("LiuXue")}}}},
         true,
         0,
         9,
         {"ZuZhou", "ZhongDu"}},
    };
    for (const Case& c : cases) {
        SetRole(5, c.armor);
        Me()->tags.Clear();
        for (const std::string& bad : {TagIds::ZuZhou, TagIds::ZhongDu}) Me()->AddTag(bad, 5, true);
        // The cast is unchecked, so each class named in the table must derive from BaseFood, which
        // holds isRoast.
        const auto food = std::static_pointer_cast<BaseFood>(Card(c.name, c.attributes, CardType::Food));
        food->isRoast = c.isRoast;
        Use(food);
        EXPECT_EQ(Me()->nowHp, c.hp) << c.name;
        std::vector<std::string> tags;
        for (const TagPtr& tag : Me()->tags) tags.push_back(tag->TagId());
        EXPECT_EQ(tags, c.tags) << c.name;
    }
}

TEST_F(ItemsTest, PropsForTheOneWhoUsesThem) {
    struct Case {
        const char* name;
        Json attributes;
        int hp, armor;
        int hpThen, armorThen, coins;
    };
    // The results are absolute and hp stops at 20. ShouYaProp pays for at most max armour: 20 of
    // the 25, times 2, is 40 coins. XiaoHongHuaProp heals by the 7 armour and takes half of it,
    // rounded down: 7 - 3 = 4; at full hp it takes nothing. FuWenJiaGuMagic turns missing hp into
    // armour: 3 * 0.3 gives 1, and 10 * 0.5 gives 5 on top of 2.
    const Case cases[] = {
        {"prop.QuanYuYaoShuiProp", Json::object(), 3, 0, 20, 0, 0},
        {"prop.ShouPiProp", {{"armor", {3}}, {"hp", {2}}, {"hpPro", {1.0}}}, 5, 1, 7, 4, 0},
        {"prop.ShouYaProp", {{"max", {20}}, {"mul", {2}}}, 5, 25, 5, 25, 40},
        {"prop.XiaoHongHuaProp", {{"sub", {50}}, {"resume", {1}}}, 5, 7, 12, 4, 0},
        {"prop.XiaoHongHuaProp", {{"sub", {50}}, {"resume", {1}}}, 20, 7, 20, 7, 0},
        {"prop.JingZiProp", Json::object(), 4, 30, 20, 4, 0},
        {"prop.JingZiProp", Json::object(), 4, 0, 4, 0, 0},
        {"magic.FuWenJiaGuMagic", {{"pro", {0.3}}}, 17, 0, 17, 1, 0},
        {"magic.FuWenJiaGuMagic", {{"pro", {0.5}}}, 10, 2, 10, 7, 0},
    };
    for (const Case& c : cases) {
        SetRole(c.hp, c.armor);
        Me()->AddCoins(-Me()->coins);
        Use(Card(c.name, c.attributes));
        EXPECT_THAT((std::vector{Me()->nowHp, Me()->armor, Me()->coins}), ElementsAre(c.hpThen, c.armorThen, c.coins))
            << c.name;
    }
    const int hand = Me()->maxHandCards;
    Use(Card("prop.KuoRongProp", {{"count", {2}}}));
    EXPECT_EQ(Me()->maxHandCards, hand + 2);
}

TEST_F(ItemsTest, PropsThatHurt) {
    // Puts the monsters back to 6 + 6 = 12, so that each prop is measured alone.
    const auto fill = [this] {
        Empty({1, 1});
        Monster({0, 0}, 6);
        Monster({1, 2}, 6);
    };
    const auto total = [] {
        int sum = 0;
        for (const MonsterPtr& monster : Run().GetMonsters()) sum += monster->GetFinalVal();
        return sum;
    };
    fill();
    Use(Card("prop.FeiBiaoProp", {{"val", {4}}, {"selector", {enemies}}}));
    EXPECT_EQ(total(), 8);
    fill();
    // Three targets are asked for but two exist, and each is hit once for 2 to 4. The loss is thus
    // 4 to 8, which leaves 4 to 8 of the 12.
    Use(Card("prop.LieZhiZhaYaoProp", {{"count", {3}}, {"range", {{2, 4}}}, {"selector", {enemies}}}));
    EXPECT_THAT(total(), AllOf(Ge(4), Le(8)));
    fill();
    Use(Card("prop.ShiTouProp", {{"hurt", {2}}, {"tag", {Tag("XuanYun", 1)}}}));
    EXPECT_EQ(Run().GetBaseData({0, 0})->GetFinalVal(), 4) << "the farther one";
    EXPECT_TRUE(Run().GetBaseData({0, 0})->HasTag(TagIds::XuanYun));

    fill();
    SetRole(20, 0);
    // A quarter of 20 hp is 5 blood. Twice that, 10, is shared by two monsters, so each falls from
    // 6 to 1.
    Use(Card("prop.EMoZhiXueProp", {{"userHurtRate", {0.25}}, {"allHurt", {2.0}}, {"selector", {enemies}}}));
    EXPECT_EQ(Me()->nowHp, 15);
    EXPECT_EQ(total(), 2) << "twice the blood, evenly";
}

TEST_F(ItemsTest, ChosenTargetsAreKilledOrRaised) {
    const MonsterPtr boss = Monster({0, 0}, "NormalMonster", {{"val", {9}}}, {.rank = MonsterType::Boss});
    const MonsterPtr fresh = Monster({1, 2}, 6);
    const MonsterPtr hurt = Monster({2, 2}, 6);
    hurt->extraVal = -1;
    // A negative extraVal is what makes a monster wounded here. This card must pass over the
    // unhurt ones; the next, with both settings swapped, takes the unhurt one but spares the boss.
    Use(Card("prop.AnHeiFuProp", {{"count", {3}}, {"type", {1}}, {"hurtType", {0}}}));
    EXPECT_TRUE(hurt->isDead);
    EXPECT_FALSE(fresh->isDead) << "only the wounded";
    Use(Card("prop.AnHeiFuProp", {{"count", {3}}, {"type", {0}}, {"hurtType", {1}}}));
    EXPECT_TRUE(fresh->isDead);
    EXPECT_FALSE(boss->isDead);

    const auto cup = [this] {
        return Card(
            "prop.AnHeiShengBeiCard",
            {{"pro", {0.5}}, {"filter", {{{"dataType", 0}, {"subType", -1}, {"includeBoss", 1}, {"remark", "怪物"}}}}});
    };
    // Half of 9, rounded down, is 4, hence 13. Each call of cup builds a new card, so the limit
    // must be remembered by the target and not by the cup.
    Use(cup());
    EXPECT_EQ(boss->GetFinalVal(), 13);
    Use(cup());
    EXPECT_EQ(boss->GetFinalVal(), 13) << "one cup a card";
}

TEST_F(ItemsTest, PropsThatChangeTheBoard) {
    const NormalCardPtr food =
        Card("BaseFood", {{"val", {3}}, {"roastAdd", {2}}}, CardType::Food, 0, 9001, R"({"canBbq": 1})");
    Put(food, {1, 2});
    Use(Card("prop.KaoHuoShiProp", Json::object()));
    EXPECT_EQ(food->GetFinalVal(), 5);

    Use(Card("prop.DiaoYuGanProp", {{"pro", {100}}}));
    EXPECT_EQ(Run().GetBaseData({1, 2}, true), nullptr);
    ASSERT_THAT(Me()->handCards, SizeIs(2)) << "with luck there are two";
    EXPECT_EQ(Me()->handCards[0], food);
    EXPECT_EQ(Me()->handCards[1]->GetFinalVal(), 5);

    Monster({1, 2}, 6);
    Use(Card("prop.LuoPanProp", Json::object()));
    ASSERT_TRUE(Run().GetBaseData({1, 2}));
    EXPECT_FALSE(Run().GetBaseData({1, 2})->IsMonster());

    const Json any = {{"groupType", 1}, {"remark", ""}};
    // The whole board is filled, and other cards may happen to have id 26 too, so four is a lower
    // bound.
    Use(Card("prop.CangBaoTuProp",
             {{"count", {4}}, {"selector", {any}}, {"plan", {{{"randomType", 3}, {"id", 26}, {"remark", ""}}}}}));
    EXPECT_THAT(Run().GetBaseData(), SizeIs(16));
    EXPECT_THAT(Run().GetNormalCards([](const NormalCard& card) { return card.Id() == 26; }), SizeIs(Ge(4u)));
}

TEST_F(ItemsTest, AWormholeSkipsLevels) {
    const NormalCardPtr hole = Card("prop.ChongDong", Json::object());
    hole->Init({2});
    Use(hole);
    // The change of level needs frames and idle turns to play out, so both are driven by hand
    // before the level is checked.
    for (int frame = 0; frame < 4; ++frame) {
        FM::Update();
        TurnFlow::Idle();
    }
    EXPECT_EQ(Run().mapLevel, 3);
    EXPECT_THAT(Run().GetBaseData(), SizeIs(16));
}

TEST_F(ItemsTest, HealingWithFoodIsAnAchievement) {
    // With the usual ceiling of 20 the food could restore just 15 hp; 100 leaves room for the full
    // 60.
    SetRole(5, 0, 100);
    world.reports.Take();
    Use(Card("BaseFood", {{"val", {60}}}, CardType::Food));
    FM::Update();
    EXPECT_THAT(world.reports.Take(), testing::Contains(AchieveIds::FoodHealed50));
}

TEST_F(ItemsTest, TakingThreeCoinCardsInALevelIsAnAchievement) {
    for (int taken = 0; taken < 3; ++taken) {
        // Checked before each card is taken, which shows that neither one nor two are enough.
        EXPECT_THAT(world.reports.Take(), testing::Not(testing::Contains(AchieveIds::ThreeCoinCardsInLevel)));
        EM::Send(CardBeEatenData{CardFactory::CreateCard(CardIds::JinBi), Me()});
        FM::Update();
    }
    EXPECT_THAT(world.reports.Take(), testing::Contains(AchieveIds::ThreeCoinCardsInLevel));
}

TEST_F(ItemsTest, TheThirdCrystalIsUsedUp) {
    int events = 0;
    EM::Add<CrystalCombineData>({}, [&events] { ++events; });
    for (int color : {0, 1, 2}) Use(Card("prop.CrystalProp", {{"colorType", {color}}}));
    EXPECT_EQ(events, 1);
    EXPECT_TRUE(Me()->Crystals().empty());
}

TEST_F(ItemsTest, ThePearlCleansAsMuchAsItsSelectorSays) {
    // A count of 2 leaves one of the three tags, while 0 means no limit and leaves none.
    for (int count : {2, 0}) {
        Me()->tags.Clear();
        for (const std::string& bad : {TagIds::ZuZhou, TagIds::ZhongDu, TagIds::LiuXue}) Me()->AddTag(bad, 5, true);
        Use(Card("prop.JingHuaBaoZhuProp", {{"tag", {{{"mode", 0}, {"tagType", 0}, {"count", count}}}}}));
        EXPECT_EQ(Me()->tags.size(), count == 0 ? 0u : 1u);
    }
}

}  // namespace
}  // namespace duskvale
