/*
 * Feeds kills, hits, cards and level changes to a run's statistics and checks which achievement
 * ids come out, in which order. The fixture makes a GameData the current one and gives it a
 * FakeRun, whose plain fields a test changes to set the step, the turn or the role's tags. Reports
 * land in the FindsRecorder, and Take empties it, so each check sees what has come since the last
 * one. The statistics themselves are never reset within a test, so later numbers build on earlier
 * ones.
 */
#include <gmock/gmock.h>

#include <set>

#include "engine/base/Json.h"
#include "game/data/config/CardVo.h"
#include "game/data/stores/DataManager.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/RunFacts.h"
#include "tests/rules/FindsRecorder.h"

namespace duskvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The defaults keep special goals quiet: a turn past the first, a monster still alive and no
// challenge. Tests that want those goals change the field first.
struct FakeRun : RunFacts {
    int step = 1, turn = 5, boss = 0, armor = 0;
    bool livingMonster = true, isChallenge = false;
    std::set<std::string> tags;

    int StepCount() const override { return step; }
    int TurnInLevel() const override { return turn; }
    bool IsChallenge() const override { return isChallenge; }
    int LevelBoss() const override { return boss; }
    bool HasLivingMonster() const override { return livingMonster; }
    int RoleArmor() const override { return armor; }
    bool RoleHasTag(const std::string& tag) const override { return tags.contains(tag); }
};

CardVo Card(CardType type, int subType = 0, int id = 1) {
    CardVo card;
    card.id = id;
    card.cardType = type;
    card.subType = subType;
    return card;
}

class GameDataTest : public testing::Test {
  protected:
    // The body runs after run and reports are built, so the statistics start with both in place.
    // The destructor ends the game before either is destroyed. GameData must go on reading this
    // very run, since the tests change it later.
    GameDataTest() { GameData::Begin(std::make_shared<GameData>(), run); }
    ~GameDataTest() override { Session::EndGame(); }

    GameData& Data() { return *GameData::nowData; }
    void Kill(int count, int id = 1, MonsterType rank = MonsterType::Normal) {
        while (count-- > 0) Data().OnMonsterDie(id, rank, true);
    }
    void Strike(int damage) { Data().OnHit({.dataId = 1, .monster = MonsterType::Normal, .damage = damage}); }

    FakeRun run;
    FindsRecorder reports;
};

TEST_F(GameDataTest, KillsInARowEndWithAnotherCard) {
    Kill(6);
    // Ends the row at 6, so six more kills still report nothing and the seventh of the new row
    // does. The level's total is not touched: 6 + 6 + 1 = 13. With the next 36 and 1 the total is
    // 50 and the row 1 + 6 + 37 = 44.
    Data().OnCardEaten();
    Kill(6);
    EXPECT_THAT(reports.Take(), IsEmpty());
    Kill(1);
    EXPECT_THAT(reports.Take(), ElementsAre(6));
    EXPECT_EQ(GameData::GetLevelMonsterKillNumber(), 13);
    Kill(36);
    reports.Take();
    Kill(1);
    EXPECT_THAT(reports.Take(), ElementsAre(71, 19, 6, 8)) << "the 50th kill, 44 of them in a row";
}

TEST_F(GameDataTest, GoalsOfOneChangeAreReportedTogetherOrOnlyTheHighest) {
    run.armor = 50;
    Data().OnArmorChange(45);
    EXPECT_THAT(reports.Take(), ElementsAre(70, 20, 5, 31));
    // Losing armour reports nothing, so the next Take holds the coin goal alone, and just the
    // highest one that 3500 coins reach.
    Data().OnArmorChange(-45);
    Data().OnCoinChange(3500);
    EXPECT_THAT(reports.Take(), ElementsAre(12));
    Data().OnFoodHeal(120);
    EXPECT_THAT(reports.Take(), ElementsAre(23, 11));
}

TEST_F(GameDataTest, DodgesMustFollowEachOther) {
    int asked = 0;
    const auto dodge = [&](int step, bool lethal) {
        run.step = step;
        Data().OnRoleDodge([&] { return ++asked, lethal; });
    };
    // Step 6 is missing, so 4 and 5 do not count towards the row 7, 8, 9. The callback is asked
    // once for each dodge, not just for the one that completes a row.
    dodge(4, false), dodge(5, false), dodge(7, false), dodge(8, false);
    EXPECT_THAT(reports.Take(), IsEmpty());
    dodge(9, true);
    EXPECT_THAT(reports.Take(), ElementsAre(17, 16));
    EXPECT_EQ(asked, 5);
}

TEST_F(GameDataTest, DamageAddsUpWithinAStep) {
    Strike(20);
    // A negative amount must not count as damage: 20 + 50 would already be enough to report. Step
    // 2 begins at zero, since 20 + 15 would be enough as well; the goal comes with 15 + 15 = 30.
    Strike(-50);
    run.step = 2;
    Strike(15);
    EXPECT_THAT(reports.Take(), IsEmpty());
    Strike(15);
    EXPECT_THAT(reports.Take(), ElementsAre(27));
    run.turn = 1;
    Data().OnHit({.dataId = 1, .monster = MonsterType::Boss, .damage = 20});
    EXPECT_THAT(reports.Take(), ElementsAre(27, 88, 26));
}

TEST_F(GameDataTest, ThreeFireballsInARowHitTheSameCard) {
    const auto fireball = [&](int target) { Data().OnHit({.dataId = target, .sourceCard = 69}); };
    fireball(1), fireball(1), fireball(2), fireball(2);
    // Using the fireball card itself does not break the row, so the next hit on 2 is the third.
    // After card 70, two more hits on 2 are not enough.
    Data().OnCardUsed(Card(CardType::Magic, 0, 69));
    EXPECT_THAT(reports.Take(), IsEmpty());
    fireball(2);
    EXPECT_THAT(reports.Take(), ElementsAre(140));
    Data().OnCardUsed(Card(CardType::Magic, 0, 70));
    fireball(2), fireball(2);
    EXPECT_THAT(reports.Take(), IsEmpty());
    Data().OnHit({.dataId = 3, .monster = MonsterType::Boss, .isDead = true, .sourceCard = 69});
    EXPECT_THAT(reports.Take(), ElementsAre(139));
}

TEST_F(GameDataTest, ThreeLevelsWithoutAHit) {
    Data().OnNextLevel();
    // The hit spoils the row, so the goal comes with the third change of level after it, although
    // that is the fourth in total.
    GameData::RoleBeHit();
    Data().OnNextLevel();
    Data().OnNextLevel();
    EXPECT_THAT(reports.Take(), IsEmpty());
    Data().OnNextLevel();
    EXPECT_THAT(reports.Take(), ElementsAre(7));
}

TEST_F(GameDataTest, OnlyHitsDuringMadnessAreCounted) {
    run.tags = {"FaGuang"};
    GameData::RoleBeHit();
    EXPECT_EQ(GameData::ResetCrazyBeHit(), 0);
    run.tags = {"DianKuang"};
    GameData::RoleBeHit();
    EXPECT_EQ(GameData::ResetCrazyBeHit(), 1);
    EXPECT_EQ(GameData::ResetCrazyBeHit(), 0);
}

TEST_F(GameDataTest, CardsAreCountedByTheirKind) {
    const auto repeat = [&](int count, const CardVo& card, bool isRoast = false) {
        while (count-- > 0) Data().OnCardGot(card, isRoast);
        return reports.Take();
    };
    EXPECT_THAT(repeat(29, Card(CardType::Equip)), IsEmpty());
    EXPECT_THAT(repeat(1, Card(CardType::Equip)), ElementsAre(9));
    EXPECT_THAT(repeat(3, Card(CardType::Special, 1)), ElementsAre(14));
    EXPECT_THAT(repeat(2, Card(CardType::Food, 3)), IsEmpty());
    // Each roasted one reports 15, and the fifth adds 30 just before its own 15. The two unroasted
    // ones before reported nothing.
    EXPECT_THAT(repeat(5, Card(CardType::Food, 3), true), ElementsAre(15, 15, 15, 15, 30, 15));
    for (int i = 0; i < 10; ++i) Data().OnCardUsed(Card(CardType::Magic));
    EXPECT_THAT(reports.Take(), ElementsAre(28));
    EXPECT_EQ(GameData::GetTurnCastMagicTotal(), 10);
    // The number of magic cards belongs to a step, so a new step reads as zero without any reset.
    run.step = 2;
    EXPECT_EQ(GameData::GetTurnCastMagicTotal(), 0);
}

TEST_F(GameDataTest, HearsOfEachEventOnceUntilItListensNoMore) {
    const auto gain = [] {
        EM::Send(RoleCoinsChanged{nullptr, 600});
        FM::Update();
    };
    GameData::RegisterEvent();
    // Registering twice must not count twice: 1200 coins are enough for the goal, as the end
    // shows, and 600 are not. One removal must undo both calls. The second gain goes unheard, and
    // the third makes 600 + 600 = 1200.
    GameData::RegisterEvent();
    gain();
    EXPECT_THAT(reports.Take(), IsEmpty());
    GameData::RemoveEvent();
    gain();
    EXPECT_THAT(reports.Take(), IsEmpty());
    GameData::RegisterEvent();
    gain();
    EXPECT_THAT(reports.Take(), ElementsAre(1));
}

TEST_F(GameDataTest, SpecialMonsters) {
    Kill(1, 60);
    EXPECT_EQ(GameData::GetSnakeKill(), 0) << "only in the daily challenge";
    run.isChallenge = true;
    Kill(1, 60, MonsterType::Master);
    EXPECT_EQ(GameData::GetSnakeKill(), 1);
    EXPECT_EQ(GameData::GetSuperMonsterKill(), 1);
    Data().OnMonsterDie(5, MonsterType::Boss, false);
    EXPECT_THAT(reports.Take(), IsEmpty());
    run.livingMonster = false;
    Data().OnMonsterDie(5, MonsterType::Boss, false);
    EXPECT_THAT(reports.Take(), ElementsAre(45));
}

TEST_F(GameDataTest, ASnapshotHoldsEverything) {
    // The text is compared as a whole, so a renamed, added or reordered field fails here. cds is
    // left out while nothing has been gained; later it has six places, and reward 2 is the third.
    EXPECT_EQ(engine::ToJson(Data()).dump(),
              R"({"mk":0,"rd":{"lsc":0,"v":0},"hurt":{"lsc":0,"v":0},"tmc":{"lsc":0,"v":0},"kt":0,"skt":0,"at":0,)"
              R"("ct":0,"mct":0,"lmc":0,"lmk":0,"sf":true,"sfl":0,"wgc":0,"fhr":0,"lsId":0,"lccg":0,"rmc":0,"rsc":0,)"
              R"("bcc":0,"rnofc":0,"hqlx":[0,0],"snake":0,"hitCrazy":0,"ddk":0,"fwac":0})");
    Kill(3);
    Strike(12);
    GameData::GainChenDaShiReward(2);
    EXPECT_EQ(GameData::GetChenDaShiReward(5), 0);
    const engine::Json json = engine::ToJson(Data());
    EXPECT_EQ(json.at("cds").dump(), "[0,0,1,0,0,0]");
    const std::shared_ptr<GameData> before = GameData::nowData;
    const auto read = engine::FromJson<GameData>(json);
    EXPECT_EQ(engine::ToJson(read), json);
    EXPECT_EQ(GameData::nowData, before) << "reading a snapshot must not replace the current run's statistics";
}

}  // namespace
}  // namespace duskvale
