/*
 * Gives the role a weapon with chosen attributes, lets it strike in one direction and compares
 * what is left of the monsters and of the weapon. The result of Attack tells whether there was
 * anything to strike at. A strike wears the weapon, and a weapon worn down to 0 leaves the role's
 * hand, so tests that go through several cases clear the board and see to it that each case has a
 * fresh weapon. Armour is tested at the end; it is not held but added to the role's own armour.
 */
#include "game/rules/items/BaseFood.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/tags/TagIds.h"
#include "tests/rules/BoardFixture.h"

namespace duskvale {
namespace {

using engine::Json;
using testing::ElementsAre;
using testing::IsEmpty;

class WeaponsTest : public BoardTest {
  protected:
    void SetUp() override { Start(); }
    // The returned pointer keeps the weapon alive after the role has dropped it, so its last value
    // can still be read.
    WeaponPtr Equip(const std::string& className, const Json& attributes, int id = 9000) {
        Use(Card(className, attributes, CardType::Equip, 0, id));
        return Me()->NowWeapon;
    }
};

// The role stands in the middle of monsters and strikes to the right.
TEST_F(WeaponsTest, EachWeaponStrikesInItsOwnWay) {
    struct Case {
        const char* name;
        Json attributes;
        // Above, in front, below and behind the role, above and below the one in front, and two cells away.
        std::vector<int> left;
        // What is left of the weapon; 0 also means that the role no longer holds it.
        int weapon;
    };
    const std::vector<int> before = {4, 3, 4, 4, 4, 4, 4};
    // A sword of 5 against 3 kills and keeps 5 - 3 = 2, while a sword of 2 leaves 1 and is used
    // up. The hammer's neighbours lose the same 3 as the one in front, 4 to 1. The lance's addVal
    // of -1 makes that 3 - 1 = 2 for the two beside its target. The mace adds 1 to its 2 and so
    // kills a 3. The bow goes from 4 to 2 in each of its cases, however many it hits.
    const Case cases[] = {
        {"equip.SwordCard", {{"val", {5}}}, {4, 0, 4, 4, 4, 4, 4}, 2},
        {"equip.SwordCard", {{"val", {2}}}, {4, 1, 4, 4, 4, 4, 4}, 0},
        {"equip.AxeCard", {{"val", {3}}}, {4, 0, 4, 4, 4, 4, 4}, 0},
        {"equip.HammerCard", {{"val", {5}}}, {1, 0, 1, 1, 4, 4, 4}, 2},
        {"equip.LanceCard", {{"val", {5}}, {"addVal", {-1}}}, {4, 0, 4, 4, 2, 2, 4}, 2},
        {"equip.MaceCard", {{"val", {2}}, {"addVal", {1}}}, {4, 0, 4, 4, 4, 4, 4}, 0},
        {"equip.BowCard", {{"val", {4}}, {"targetType", {0}}}, {4, 0, 4, 4, 4, 4, 4}, 2},
        {"equip.BowCard", {{"val", {4}}, {"targetType", {1}}}, {4, 0, 4, 4, 4, 4, 1}, 2},
        {"equip.BowCard", {{"val", {4}}, {"targetType", {2}}}, {4, 0, 4, 1, 4, 4, 1}, 2},
    };
    // The order is that of before and left; index 1 is the cell in front and starts with 3.
    const Cell places[] = {{0, 1}, {1, 2}, {2, 1}, {1, 0}, {0, 2}, {2, 2}, {1, 3}};
    for (const Case& c : cases) {
        Empty({1, 1});
        for (std::size_t i = 0; i < before.size(); ++i) Monster(places[i], before[i]);
        const WeaponPtr weapon = Equip(c.name, c.attributes);
        ASSERT_TRUE(Attack(MoveDir::Right)) << c.name;
        std::vector<int> left;
        for (Cell cell : places) {
            const CardPtr card = Run().GetBaseData(cell);
            // A killed monster leaves its cell empty, which counts as 0 in the table.
            left.push_back(card ? card->GetFinalVal() : 0);
        }
        EXPECT_EQ(left, c.left) << c.name << c.attributes;
        EXPECT_EQ(weapon->GetFinalVal(), c.weapon) << c.name;
        EXPECT_EQ(Me()->NowWeapon, c.weapon > 0 ? weapon : nullptr) << "a used-up weapon is gone";
        // A weapon that still has some value would otherwise be in the role's hand when the next
        // case starts.
        Me()->SetWeapon(nullptr);
    }
}

TEST_F(WeaponsTest, NothingIsHitWithoutAnEnemyInFront) {
    for (const char* name : {"equip.SwordCard", "equip.HammerCard", "equip.BowCard"}) {
        Empty({1, 1});
        Monster({0, 1}, 5);
        Monster({1, 0}, 5);
        // Food in front is no enemy, and below the role there is nothing at all.
        Put(Card("BaseFood", {{"val", {3}}}, CardType::Food), {1, 2});
        // With targetType 2 the bow also hits what is behind the role, as the table above shows,
        // yet the monster there does not make the strike possible.
        Equip(name, {{"val", {5}}, {"targetType", {2}}});
        EXPECT_FALSE(Attack(MoveDir::Right)) << name;
        EXPECT_FALSE(Attack(MoveDir::Down)) << name;
        Me()->SetWeapon(nullptr);
    }
}

TEST_F(WeaponsTest, AMaceHitsHarderInAnUnhurtHand) {
    for (int lost : {0, 1}) {
        Empty({1, 1});
        const MonsterPtr target = Monster({1, 2}, 9);
        Me()->nowHp = Me()->MaxHp() - lost;
        Equip("equip.MaceCard", {{"val", {4}}, {"addVal", {3}}});
        Attack(MoveDir::Right);
        // Unhurt, the mace strikes with 4 + 3 = 7 and leaves 9 - 7 = 2. With one point of life
        // missing the bonus is lost and 9 - 4 = 5 remain.
        EXPECT_EQ(target->GetFinalVal(), lost == 0 ? 2 : 5);
    }
}

TEST_F(WeaponsTest, AShovelDigsACardOutOfWhatItKills) {
    struct Case {
        int id;
        MonsterType rank;
        bool isDug;
    };
    for (const Case& c : {Case{9000, MonsterType::Normal, true}, Case{9000, MonsterType::Master, true},
                          Case{9000, MonsterType::Boss, false}, Case{40, MonsterType::Normal, false}}) {
        Empty({1, 1});
        Monster({1, 2}, "NormalMonster", {{"val", {2}}}, {.id = c.id, .rank = c.rank});
        // A value of 3 against 2 makes sure that the monster dies in each case, so only its rank
        // or id decides whether a card is dug out.
        Equip("equip.ShovelCard", {{"val", {3}}, {"planId", {9}}});
        Attack(MoveDir::Right);
        const CardPtr there = Run().GetBaseData({1, 2});
        // An empty cell and a cell with a monster both count as nothing dug out.
        EXPECT_EQ(there && !there->IsMonster(), c.isDug) << c.id << " of rank " << static_cast<int>(c.rank);
        Me()->SetWeapon(nullptr);
    }
}

TEST_F(WeaponsTest, ADarkSwordGrowsWithCorrosion) {
    Empty({1, 1});
    const MonsterPtr target = Monster({1, 2}, 9);
    // The sword brings a dose of corrosion of its own through its tags, and the line after it adds
    // another.
    const WeaponPtr sword =
        Equip("equip.DarkSwordCard", {{"val", {4}}, {"addHurt", {2}}, {"tags", {{{{"tagId", "QinShi"}}}}}});
    Me()->AddTag(TagIds::QinShi, 0, true);
    // Madness may have taken the doses.
    while (Me()->HasTag(TagIds::DianKuang)) {
        Me()->RemoveTag(TagIds::DianKuang);
        Me()->AddTag(TagIds::QinShi, 0, true);
    }
    Attack(MoveDir::Right);
    EXPECT_EQ(sword->GetFinalVal(), 0) << "the bonus does not wear it";
    // Each dose adds 2 to the sword's 4: one leaves 9 - 6 = 3, two leave 9 - 8 = 1. One is all
    // there is if madness had to be removed.
    EXPECT_THAT(target->GetFinalVal(), testing::AnyOf(1, 3)) << "one or two doses";
}

TEST_F(WeaponsTest, FireAndWaterDriveEachOtherOut) {
    struct Case {
        const char* name;
        const std::string& stays;
        const std::string& goes;
    };
    for (const Case& c : {Case{"equip.CampfireCard", TagIds::RanShao, TagIds::DongShang},
                          Case{"equip.WaterBallCard", TagIds::DongShang, TagIds::RanShao}}) {
        Empty({1, 1});
        Me()->AddTag(c.goes, 5, true);
        Equip(c.name, {{"val", {4}}});
        EXPECT_FALSE(Me()->HasTag(c.goes)) << "taking it up heals";
        const MonsterPtr kindred = Monster({1, 2}, 9);
        // A monster that already has the weapon's own tag is hurt all the same, 9 - 4 = 5, and its
        // 2 turns become 5.
        kindred->AddTag(c.stays, 2);
        Attack(MoveDir::Right);
        EXPECT_EQ(kindred->GetTag(c.stays)->GetTurnCount(), 5);
        EXPECT_EQ(kindred->GetFinalVal(), 5);

        // The strike took 4 from the monster, as much as the weapon had, so a fresh one is needed
        // for the second half.
        Equip(c.name, {{"val", {4}}});
        const MonsterPtr other = Monster({0, 1}, 9);
        other->AddTag(c.goes, 2);
        Attack(MoveDir::Up);
        EXPECT_FALSE(other->HasTag(c.goes));
    }
}

TEST_F(WeaponsTest, ACampfireRoastsFoodAtNoCost) {
    Empty({1, 1});
    // Only this food carries the canBbq setting; the plain one to the left lacks it and is
    // refused. Roasting adds roastAdd to the value, 3 + 2 = 5, and leaves the fire at 4.
    const auto ham = std::static_pointer_cast<BaseFood>(
        Card("BaseFood", {{"val", {3}}, {"roastAdd", {2}}}, CardType::Food, 3, 9000, R"({"canBbq": 1})"));
    Put(ham, {1, 2});
    Put(Card("BaseFood", {{"val", {3}}}, CardType::Food), {1, 0});
    const WeaponPtr fire = Equip("equip.CampfireCard", {{"val", {4}}});
    EXPECT_FALSE(Attack(MoveDir::Left)) << "not everything can be roasted";
    EXPECT_TRUE(Attack(MoveDir::Right));
    EXPECT_TRUE(ham->isRoast);
    EXPECT_EQ(ham->GetFinalVal(), 5);
    EXPECT_EQ(fire->GetFinalVal(), 4);
    EXPECT_FALSE(Attack(MoveDir::Right)) << "only once";
}

TEST_F(WeaponsTest, LightHurtsDarkCreaturesBesides) {
    Empty({1, 1});
    const MonsterPtr dark = Monster({1, 2}, "NormalMonster", {{"val", {9}}}, {.group = 6});
    // The light's 2 points come on top of the sword's 3: 9 - 3 - 2 = 4.
    Me()->AddTag(TagIds::FaGuang, 5, true, {2});
    Equip("equip.SwordCard", {{"val", {3}}});
    Attack(MoveDir::Right);
    EXPECT_EQ(dark->GetFinalVal(), 4);
}

TEST_F(WeaponsTest, ArmourProtectsAndMayDoMore) {
    Empty({1, 1});
    const MonsterPtr enemy = Monster({3, 3}, 5);
    Use(Card("BaseArmorCard", {{"val", {3}}}, CardType::Equip, 1));
    EXPECT_EQ(Me()->armor, 3);
    // Each new armour adds to what the role has instead of replacing it: 3, then 3 + 1 = 4, and
    // with the shield 4 + 2 = 6.
    Use(Card("equip.BuffArmorCard", {{"val", {1}}, {"tags", {{{{"tagId", "JianShang"}, {"turnCount", 3}}}}}},
             CardType::Equip, 1));
    EXPECT_EQ(Me()->armor, 4);
    EXPECT_TRUE(Me()->HasTag(TagIds::JianShang));
    // The remark of the filter becomes part of the card's text, and the -3 is shown there as 3
    // points of damage. The enemy in the far corner is hit as well, 5 - 3 = 2.
    const Json change = {{"filter", {{"groupType", 3}, {"remark", "敌人"}}}, {"changeWay", 3}, {"val", -3}};
    const NormalCardPtr shield =
        Card("equip.ChangeValArmorCard", {{"val", {2}}, {"changeCfg", {{change}}}}, CardType::Equip, 1);
    std::string text;
    for (const ColorText& piece : shield->GetSkillRemark_ZH_CN()) text += piece.Val;
    EXPECT_EQ(text, "护甲+2,对场上所有敌人造成3点伤害");
    Use(shield);
    EXPECT_EQ(Me()->armor, 6);
    EXPECT_EQ(enemy->GetFinalVal(), 2);
}

}  // namespace
}  // namespace duskvale
