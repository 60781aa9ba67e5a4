#include "game/rules/cards/RoleEvents.h"
#include "game/rules/items/BaseWeapon.h"
#include "tests/rules/Run.h"

namespace duskvale {
namespace {

using testing::ElementsAre;

using RoleTest = RulesTest;

TEST_F(RoleTest, DamagePassesShieldsAndArmour) {
    struct Case {
        const char* what;
        int armor, damage;
        ChangeType type;
        bool pierces;
        int hp, armorLeft;
    };
    const Case cases[] = {
        {"armour takes its share", 5, 7, ChangeType::Physical, false, 18, 0},
        {"armour takes it all", 5, 3, ChangeType::Physical, false, 20, 2},
        {"a piercing hit", 5, 7, ChangeType::Physical, true, 13, 5},
        {"magic", 5, 7, ChangeType::Magic, false, 13, 5},
        {"more than there is", 0, 70, ChangeType::Magic, false, 0, 0},
    };
    const auto hpChanges = Watch<RoleHpChangeData>();
    for (const Case& c : cases) {
        const RolePtr role = CardFactory::CreateRole(1);
        role->originalMaxHp = role->nowHp = 20;
        role->armor = c.armor;
        const MonsterPtr attacker = CardFactory::CreateMonster(1);
        if (c.pierces) attacker->AddTag(TagIds::ChuanTou, 0);
        const ValChangeResult result = role->ValChange(Hit(attacker, c.damage, c.type));
        EXPECT_EQ(role->nowHp, c.hp) << c.what;
        EXPECT_EQ(role->armor, c.armorLeft) << c.what;
        EXPECT_EQ(result.changeVal, c.hp - 20) << c.what;
        EXPECT_EQ(result.changeArmor, c.armorLeft - c.armor) << c.what;
        EXPECT_EQ(role->isDead, c.hp == 0) << c.what;
    }
    EXPECT_EQ(hpChanges->back().changeVal, -70) << "the whole damage is told";
}

TEST_F(RoleTest, ShieldsAreAskedInOrder) {
    const RolePtr role = AddRole({0, 0});
    const MonsterPtr archer = AddMonster({0, 1});
    role->AddTag(TagIds::BiHu, 5, true, {10});
    role->AddTag(TagIds::JianShang, 5, true, {2});
    role->AddTag(TagIds::FanShe, 5, true, {25});
    const ValChangeInfo shot = Hit(archer, 8, ChangeType::Physical, ChangeWay::Distance);
    EXPECT_FALSE(role->CheckCanSkill(shot));
    EXPECT_EQ(role->GetTag(TagIds::BiHu)->ShowVal(), 10) << "asking uses nothing up";
    role->ValChange(shot);
    EXPECT_EQ(role->nowHp, 20);
    EXPECT_EQ(role->GetTag(TagIds::BiHu)->ShowVal(), 6);
    EXPECT_EQ(archer->GetFinalVal(), 8) << "a quarter goes back";

    role->ValChange(Hit(archer, 3, ChangeType::Soul));
    EXPECT_EQ(role->nowHp, 17) << "nothing stops a hit on the soul";
    EXPECT_TRUE(role->CheckCanSkill(Hit(archer, 30)));
    EXPECT_FALSE(role->CheckCanSkill(Hit(archer, 20)));
}

TEST_F(RoleTest, AnEmptyDollIsFilledAgain) {
    const RolePtr role = AddRole({0, 0});
    role->AddTag(TagIds::BiHu, 5, true, {3});
    role->ValChange(Hit(nullptr, 4));
    EXPECT_EQ(role->nowHp, 19);
    EXPECT_TRUE(role->shields.empty());
    role->AddTag(TagIds::BiHu, 2, true, {6});
    role->ValChange(Hit(nullptr, 4));
    EXPECT_EQ(role->nowHp, 19);
    EXPECT_EQ(role->GetTag(TagIds::BiHu)->turnCount, 5);
}

TEST_F(RoleTest, AReflectionForGoodStays) {
    const RolePtr role = AddRole({0, 0});
    const MonsterPtr archer = AddMonster({0, 1});
    role->AddTag(TagIds::FanShe, -1, true, {100});
    for (int i = 0; i < 2; ++i) role->ValChange(Hit(archer, 2, ChangeType::Physical, ChangeWay::Distance));
    EXPECT_EQ(role->nowHp, 20);
    EXPECT_EQ(archer->GetFinalVal(), 6);
}

TEST_F(RoleTest, HealingIsHalvedByFire) {
    const RolePtr role = AddRole({0, 0});
    const NormalCardPtr food = CardFactory::CreateCard(42);
    role->nowHp = 10;
    EXPECT_EQ(role->ValChange({food, 7}).changeVal, 7);
    role->AddTag(TagIds::RanShao, 3);
    role->nowHp = 10;
    EXPECT_EQ(role->ValChange({food, 7}).changeVal, 3);
    EXPECT_EQ(role->ValChange({nullptr, 7}).changeVal, 7);
    EXPECT_EQ(role->ValChange({nullptr, 7}).changeVal, 0) << "full";
}

TEST_F(RoleTest, CountersKeepTheirBounds) {
    const RolePtr role = AddRole({0, 0});
    role->coins = 4;
    EXPECT_EQ(role->AddCoins(-10), -4);
    EXPECT_EQ(role->AddArmor(2000), 999);
    EXPECT_EQ(role->AddArmor(-2000), -999);
    role->AddTag(TagIds::DongShang, 3);
    EXPECT_EQ(role->AddArmor(8), 1);

    struct Case {
        int maxHp, add, added;
    };
    for (const Case& c : {Case{98, 5, 2}, Case{100, 5, 0}, Case{120, 5, 0}, Case{20, 5, 5}, Case{20, -5, -5}}) {
        role->originalMaxHp = c.maxHp;
        EXPECT_EQ(role->AddMaxHp(c.add, nullptr, role, 0), c.added) << c.maxHp;
        EXPECT_EQ(role->MaxHp(), c.maxHp + c.added);
    }
    for (int color : {0, 1, 2}) EXPECT_TRUE(role->AddCrystal(color));
    EXPECT_FALSE(role->AddCrystal(0));
}

TEST_F(RoleTest, ARevivedRoleIsCleanAndWhole) {
    const RolePtr role = AddRole({0, 0});
    role->AddTag(TagIds::LiuXue, 3, true, {2});
    role->AddTag(TagIds::LiuXue, 3, true, {2});
    role->AddTag(TagIds::HuiFu, 3, true, {2});
    role->ValChange(Hit(nullptr, 30));
    role->waitTag.push_back({TagIds::XuanYun, 1, {}});
    role->Resurrection();
    role->TurnOver();
    EXPECT_FALSE(role->isDead);
    EXPECT_EQ(role->nowHp, 20);
    EXPECT_FALSE(role->HasTag(TagIds::LiuXue));
    EXPECT_FALSE(role->HasTag(TagIds::XuanYun));
    EXPECT_TRUE(role->HasTag(TagIds::HuiFu));
}

// Its base value is ten times its level.
class TestWeapon : public BaseWeapon {
  public:
    using BaseWeapon::BaseWeapon;
    int GetBaseVal() const override { return 10 * GetNowLv(); }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {}; }

  protected:
    std::vector<ViewPtr> ResetTarget(MoveDir dir) override {
        const ViewPtr view = GetTargetView(dir);
        return view ? std::vector{view} : std::vector<ViewPtr>();
    }
    CountDown AttackTarget(const std::vector<ViewPtr>& views, int hurtVal) override {
        return views[0]->c->ValChange(Hit(hurtVal)).cd;
    }

  private:
    ValChangeInfo Hit(int hurt) const { return {Self(), -hurt, Owner()}; }
};

std::shared_ptr<TestWeapon> Weapon(int lv, int wear) {
    auto weapon = NewCard<TestWeapon>(*CardFactory::CreateCard(1)->cfg);
    weapon->baseLv = lv;
    weapon->extraVal = -wear;
    return weapon;
}

TEST_F(RoleTest, AWeaponOfTheSameKindMerges) {
    const RolePtr role = AddRole({0, 0});
    role->SetWeapon(Weapon(1, 8));
    const WeaponPtr held = role->NowWeapon;
    role->SetWeapon(Weapon(3, 29));
    EXPECT_EQ(role->NowWeapon, held);
    EXPECT_EQ(held->GetFinalVal(), 3);
    EXPECT_EQ(held->GetNowLv(), 3);
    role->SetWeapon(Weapon(1, 8));
    EXPECT_EQ(held->GetNowLv(), 3) << "the higher level stays";
    EXPECT_FALSE(held->isDead);
    role->SetWeapon(nullptr);
    EXPECT_FALSE(role->NowWeapon);
}

TEST_F(RoleTest, AWeaponWearsByWhatItHits) {
    const RolePtr role = AddRole({0, 0});
    const MonsterPtr weak = AddMonster({0, 1}, 1, 3), strong = AddMonster({1, 0}, 1, 20);
    role->SetWeapon(Weapon(1, 0));
    const WeaponPtr weapon = role->NowWeapon;
    weapon->SetAttackDir(MoveDir::Up);
    EXPECT_TRUE(weapon->Attack().IsFinished());
    EXPECT_EQ(run->GetStep(), 0) << "nothing to hit, nothing to undo";

    role->AddTag(TagIds::FaGuang, 3, true, {4});
    weapon->SetAttackDir(MoveDir::Right);
    weapon->Attack();
    EXPECT_TRUE(weak->isDead);
    EXPECT_EQ(weapon->GetFinalVal(), 7);
    weapon->SetAttackDir(MoveDir::Down);
    weapon->Attack();
    EXPECT_EQ(strong->GetFinalVal(), 13) << "light hurts only dark creatures";
    EXPECT_FALSE(role->NowWeapon) << "it broke";
    EXPECT_EQ(run->GetStep(), 2);
}

TEST_F(RoleTest, EachCharacterHasASkill) {
    const RolePtr simone = AddRole({0, 0}, 20, 2);
    simone->NewGameStart();
    simone->Resume({CardFactory::CreateCard(42), 1});
    EXPECT_EQ(simone->MaxHp(), 21) << "eats even when full";
    simone->Resume({nullptr, 1});
    EXPECT_EQ(simone->MaxHp(), 21);

    const RolePtr upando = CardFactory::CreateRole(3);
    upando->NewGameStart();
    upando->AddTag(TagIds::ZhongDu, 3);
    upando->AddTag(TagIds::HuiFu, 3);
    EXPECT_FALSE(upando->HasTag(TagIds::ZhongDu));
    EXPECT_TRUE(upando->HasTag(TagIds::HuiFu));

    const RolePtr douglas = CardFactory::CreateRole(6);
    EXPECT_EQ(douglas->AddArmor(4, ArmorChangeSource::Equip), 8);
    EXPECT_EQ(douglas->AddArmor(4, ArmorChangeSource::Magic), 4);
}

TEST_F(RoleTest, OnlyBlowsOfCommonMonstersAreDodged) {
    const RolePtr john = AddRole({0, 0}, 20, 5);
    const MonsterPtr monster = AddMonster({0, 1}), boss = AddMonster({0, 2}, 2);
    struct Case {
        const char* what;
        ValChangeInfo hit;
        int chapter;
        bool dodges;
    };
    const Case cases[] = {
        {"a blow", Hit(monster, 1), 1, true},
        {"a boss", Hit(boss, 1), 1, false},
        {"an arrow", Hit(monster, 1, ChangeType::Physical, ChangeWay::Distance), 1, false},
        {"the tutorial", Hit(monster, 1), -1, false},
        {"nobody", Hit(nullptr, 1), 1, false},
    };
    for (const Case& c : cases) {
        run->chapterId = c.chapter;
        const int draws = Draws();
        EXPECT_EQ(john->Hurt(c.hit).status == ResultStatus::Dodge, c.dodges) << c.what;
        EXPECT_EQ(Draws() - draws, c.dodges ? 1 : 0) << c.what;
    }
}

TEST_F(RoleTest, AnUndoneStepTakesCrystalsBackAndBringsShieldsBack) {
    const RolePtr role = AddRole({0, 0});
    role->AddCrystal(2);
    role->AddTag(TagIds::BiHu, 5, true, {10});
    run->AddHistory();
    role->ValChange(Hit(nullptr, 9));
    role->AddCrystal(1);
    run->RecoverStep(1);
    const RolePtr restored = RoleCard::Me;
    ASSERT_NE(restored, role);
    EXPECT_THAT(restored->Crystals(), ElementsAre(2));
    restored->ValChange(Hit(nullptr, 9));
    EXPECT_EQ(restored->nowHp, 20);
    EXPECT_EQ(restored->GetTag(TagIds::BiHu)->ShowVal(), 1) << "shown and used is the same doll";
}

}  // namespace
}  // namespace duskvale
