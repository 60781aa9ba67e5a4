/*
 * Checks when runes act, what they bring and when they hold back. Tables gives the kinds under
 * test three made-up qualities, so a test picks luck and rest by the quality of the rune it wears.
 * The fixture loads them, puts one role at {1, 1} and opens the shared GameData; Gain then brings
 * about the moment of a kind and measures the difference before and after. Tests of resting set
 * run->stepCount by hand, since a rest is counted in steps.
 */
#include "game/data/ids/RuneIds.h"
#include "game/data/stores/FuWenData.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/run/FuwenManager.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/RunEvents.h"
#include "tests/rules/Run.h"

namespace duskvale {
namespace {

// How a rune of the test acts, by its quality.
enum Quality { Always, RestsThreeSteps, Never };

constexpr int swordId = 104;

std::string Tables() {
    engine::Json tables = engine::Json::parse(RunTables());
    for (int kind = RuneIds::Greed; kind <= RuneIds::Recovery; ++kind) {
        // The keys "0", "1" and "2" are the values of Quality, so both orders have to match. Each
        // quality is worth 2; cd is the rest in steps, and pro the chance, 1 for certain and 0 for
        // none.
        tables["fuwen"].push_back({{"id", kind},
                                   {"attrs",
                                    {{"0", {{"val", 2}, {"cd", 0}, {"pro", 1}}},
                                     {"1", {{"val", 2}, {"cd", 3}, {"pro", 1}}},
                                     {"2", {{"val", 2}, {"cd", 0}, {"pro", 0}}}}}});
    }
    return tables.dump();
}

class RunesTest : public RulesTest {
  protected:
    RunesTest() {
        Load(Tables());
        FuwenManager::Init();
        role = AddRole({1, 1});
        role->nowHp = 10;
        GameData::Begin(std::make_shared<GameData>(), *run);
    }
    // GameData is reached through a static pointer, so what the constructor began is ended here,
    // before the next fixture begins its own.
    ~RunesTest() override { GameData::End(); }

    static std::shared_ptr<FuWenData> Rune(int kind, Quality quality) {
        auto rune = std::make_shared<FuWenData>();
        rune->fuWenCfgId = kind;
        rune->quality = quality;
        return rune;
    }
    void Wear(int kind, Quality quality) { role->SetRuneTrigger({Rune(kind, quality)}); }

    void Kill(const CardPtr& killer) { AddMonster({1, 2})->Die({killer, -1}); }
    // Brings about the moment for a kind of rune, and tells what the role has gained by it.
    int Gain(int kind) {
        switch (kind) {
            case RuneIds::Greed:
            case RuneIds::OtherworldGate: {
                // Both purses are summed: one measure serves both kinds, and with both runes worn
                // a kill shows as 2 + 2 = 4.
                const auto owned = [&] { return role->coins + GameData::nowData->fuWenAdCount.IntValue(); };
                const int before = owned();
                Kill(role);
                return owned() - before;
            }
            case RuneIds::WeaponMaster: {
                AddMonster({1, 2}, 1, 3);
                const auto sword = std::static_pointer_cast<BaseWeapon>(CardFactory::CreateCard(swordId, 1));
                role->SetWeapon(nullptr);
                role->SetWeapon(sword);
                sword->SetAttackDir(MoveDir::Right);
                sword->Attack();
                // Without the rune the sword is left with 2 after this blow; a gain of 3 means
                // that it still has 5.
                return sword->GetFinalVal() - 2;
            }
            case RuneIds::HandMaster: {
                const std::size_t before = role->handCards.size();
                const bool isEaten = GameLogic::DoCardEat(role, AddCard({1, 2}, 1), {1, 1}).suc;
                const int gained = static_cast<int>(role->handCards.size() - before);
                EXPECT_EQ(isEaten, gained == 0) << "either it acts, or it is kept";
                return gained;
            }
            default: {
                const int before = role->nowHp;
                EM::Send(MoveCompleted{role});
                return role->nowHp - before;
            }
        }
    }

    RolePtr role;
};

TEST_F(RunesTest, EachKindActsAtItsMoment) {
    const struct {
        int kind, gain;
    } cases[] = {{RuneIds::Greed, 2},
                 {RuneIds::OtherworldGate, 2},
                 {RuneIds::WeaponMaster, 3},
                 {RuneIds::HandMaster, 1},
                 {RuneIds::Recovery, 2}};
    for (const auto& [kind, gain] : cases) {
        Wear(kind, Always);
        const int draws = Draws();
        EXPECT_EQ(Gain(kind), gain) << kind;
        EXPECT_GT(Draws(), draws) << kind;
        Wear(kind, Never);
        EXPECT_EQ(Gain(kind), 0) << kind << " has no luck";
        Wear(kind, RestsThreeSteps);
        std::string steps;
        // The step counter of the run is itself the loop variable. Nothing happens at steps 0 to
        // 2, the rune acts at 3, rests through 4 and 5, and acts again at 6.
        for (run->stepCount = 0; run->stepCount < 8; ++run->stepCount) steps += Gain(kind) > 0 ? '!' : '.';
        EXPECT_EQ(steps, "...!..!.") << kind;
        run->stepCount = 0;
    }
}

TEST_F(RunesTest, ARestingKindHoldsBackTheNextOne) {
    role->SetRuneTrigger({Rune(RuneIds::OtherworldGate, Always), Rune(RuneIds::Greed, RestsThreeSteps)});
    const int draws = Draws();
    // Greed rests at step 0, and the gate, though ready and first in the list, neither pays nor
    // draws. At step 3 both act, with one draw each.
    EXPECT_EQ(Gain(RuneIds::Greed), 0);
    EXPECT_EQ(Draws(), draws);
    run->stepCount = 3;
    EXPECT_EQ(Gain(RuneIds::Greed), 4);
    EXPECT_EQ(Draws(), draws + 2);
}

TEST_F(RunesTest, LuckIsDrawnBeforeTheCardIsLookedAt) {
    Wear(RuneIds::HandMaster, Always);
    int draws = Draws();
    EXPECT_FALSE(FuwenManager::PlayerEatCard(role, AddMonster({1, 2}))) << "no card for the hand";
    // The count of draws grows although the card is refused. Looking at the card first would save
    // this draw and so shift the later ones of the run.
    EXPECT_EQ(Draws(), ++draws);
    EXPECT_FALSE(FuwenManager::PlayerEatCard(role, AddCard({1, 2}, 100))) << "may not be held";
    EXPECT_EQ(Draws(), ++draws);
    while (run->HasRoomInHand(*role)) run->AddToHand(role, CardFactory::CreateCard(1, 1));
    EXPECT_FALSE(FuwenManager::PlayerEatCard(role, AddCard({1, 2}, 1))) << "would burn";
}

TEST_F(RunesTest, OnlyTheLivingRolesOwnDeedsCount) {
    Wear(RuneIds::Greed, Always);
    Kill(AddMonster({0, 0}));
    Kill(nullptr);
    EXPECT_EQ(role->coins, 0);
    Wear(RuneIds::Recovery, Always);
    role->ValChange(Hit(nullptr, 99));
    EXPECT_EQ(Gain(RuneIds::Recovery), 0) << "a fallen role stays so";
}

TEST_F(RunesTest, ARuneRaisedInTheRunGoesOnResting) {
    Wear(RuneIds::Greed, Always);
    run->stepCount = 1;
    EXPECT_EQ(Gain(RuneIds::Greed), 2);
    // The upgrade keeps the moment of the last act: having acted at step 1, the rune still rests
    // at 3 and is ready at 1 + 3 = 4.
    FuwenManager::TempRuneUpgrade(*role, Rune(RuneIds::Greed, RestsThreeSteps));
    FuwenManager::TempRuneUpgrade(*role, Rune(RuneIds::Life, Always));
    EXPECT_EQ(role->nowFuWen.size(), 1u) << "numbers of the start do not change";
    run->stepCount = 3;
    EXPECT_EQ(Gain(RuneIds::Greed), 0);
    run->stepCount = 4;
    EXPECT_EQ(Gain(RuneIds::Greed), 2);
}

TEST_F(RunesTest, SharesAreAddedUpBeforeTheyAreTaken) {
    const auto life = Rune(RuneIds::Life, Always), armour = Rune(RuneIds::Armour, Always);
    life->property = {{FuWenProperty::Hp2, 13}, {FuWenProperty::HandCard, 1}};
    armour->property = {{FuWenProperty::Def2, 50}, {FuWenProperty::Hp1, 4}};
    role->SetRuneTrigger({life, armour});
    const RuneBonus bonus = FuwenManager::GetRuneAttr(*role);
    // The 15 is the 13 of Hp2 and 2 for the rune itself. 35 * 15 / 100 is cut to 5, which makes 9
    // with the flat 4; taken one by one, 13 per cent gives 4 and 2 per cent gives 0, one less in
    // all.
    EXPECT_EQ(bonus.MaxHp(35), 4 + 35 * 15 / 100);
    EXPECT_EQ(bonus.Armor(3), 2 + 1);
    EXPECT_EQ(bonus.HandCards(), 1);
}

}  // namespace
}  // namespace duskvale
