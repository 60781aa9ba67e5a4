/*
 * Runs the princess, who turns recruits into guards, and the guards, who strike the role that hurt
 * her. DoValChange lets the damage land first, then either calls guards or sends those near the
 * role to attack. The guards themselves hold little logic: their strikes are planned in the
 * princess's GuardAttack, and their deaths are reported back to her through the run's boss. Her
 * two counters feed the achievements and are saved with her.
 */
#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {
namespace {

// Makes guards of recruits. Whoever hurts her has to do with those who stand beside him.
class BeiTaGongZhu : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    // callRate is a chance between 0 and 1: at 0.3 she calls in about three turns out of ten.
    CountDown TurnEffect() override {
        return Dice().NextDouble() < DoubleAttr("callRate") ? CallGuards() : CountDown();
    }
    ValChangeResult DoValChange(const ValChangeInfo& info) override {
        ValChangeResult result = BaseMonster::DoValChange(info);
        const RolePtr role = AsRole(info.sourceOwner);
        // A deadly blow, a change that takes nothing off and a source that is no role bring no
        // reaction.
        if (isDead || result.changeVal >= 0 || !role) return result;
        Show().PlaySound(Dice().Next(2) == 0 ? "cry1" : "cry2");
        const std::vector<MonsterPtr> guards = Of(MonsterIds::BetaGuard);
        result.cd = guards.empty() ? CallGuards() : GuardAttack(guards, role);
        return result;
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        // The test for isDead comes before the base call, so a repeated call does not count the
        // kill again.
        if (!isDead && IsByMe(changeInfo)) {
            Finds::Now().Achievement(AchieveIds::Princess);
            if (_hitCount == 0) Finds::Now().Achievement(AchieveIds::PrincessWithoutAHit);
        }
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {GetGroupName(), "召唤贴身护卫"}; }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("hc", _hitCount);
        json("beatCount", beatCount);
    }

    // The player has killed one of her guards.
    void GuardBeaten() {
        // The equality holds only at the seventh guard, so the achievement is not asked for again
        // at the eighth.
        if (++beatCount == 7) Finds::Now().Achievement(AchieveIds::PrincessSevenGuards);
    }

  private:
    static std::vector<MonsterPtr> Of(int kind) {
        return Run().GetMonsters([kind](const BaseMonster& monster) { return monster.Id() == kind; });
    }
    CountDown CallGuards() const {
        // With a maximum of 4 and 2 guards present, 2 are missing, so of 5 recruits only the first
        // 2 are changed.
        const int missing = IntAttr("maxGuardCount") - static_cast<int>(Of(MonsterIds::BetaGuard).size());
        std::vector<MonsterPtr> recruits = Of(MonsterIds::BetaRecruit);
        if (missing <= 0 || recruits.empty()) return {};
        if (static_cast<int>(recruits.size()) > missing) recruits.resize(static_cast<std::size_t>(missing));
        Say("monster.btgz.callGuard", 5);
        for (const MonsterPtr& old : recruits) {
            const MonsterPtr called = CardFactory::CreateMonster(MonsterIds::BetaGuard);
            // The view is fetched while the recruit still stands on the board, because it is
            // needed after the replacement.
            const ViewPtr view = Board().GetCardView(old);
            if (!called || !Run().ReplaceCard(old, called)) continue;
            Show().PlaySound("magic3");
            Show().PlayParticle("particleLightExplosion", view);
            Board().DoReplaceEffect(view, called);
        }
        return Show().Wait(1).End(
            [roar = Dice().Next(2) == 0 ? "guardRoar1" : "guardRoar2"] { Show().PlaySound(roar); });
    }
    // Selects the guards within distance 1 of the role and plans the scene as a set of waits. The
    // angry signs and the smog run on their own; the returned countdown covers only the strikes.
    CountDown GuardAttack(const std::vector<MonsterPtr>& guards, const RolePtr& role) {
        if (role->isDead) return {};
        std::vector<MonsterPtr> near;
        for (std::size_t i = 0; i < guards.size(); ++i) {
            if (Distance(*guards[i], *role) > 1) continue;
            near.push_back(guards[i]);
            Show().Wait(0.1f * static_cast<float>(i)).End([angry = guards[i], role] {
                Show().PlaySound("attraction");
                Show().PlayParticle("particleAngry", Board().GetCardView(angry));
                Show().Wait(0.5f).End(
                    [angry, role] { Show().PlayLunge(Board().GetCardView(angry), Board().GetCardView(role)); });
            });
        }
        if (near.empty()) return {};
        // Strikes are counted when they are planned, so a guard that dies before its turn to
        // strike still counts.
        _hitCount += static_cast<int>(near.size());
        const float start = 0.1f * static_cast<float>(near.size()) + 0.5f;
        Show().Wait(start).End([role] {
            Show().PlaySound("fistFight");
            Show().PlaySound("brokenThings");
            Show().PlayParticle("particleFistSmog", Board().GetCardView(role));
        });
        Volley volley;
        float time = start + 2;
        for (const MonsterPtr& striker : near) {
            // The gaps grow with the strikes already added. For three guards start is 0.8, and the
            // blows fall at 2.8, 3.05 and 3.55.
            time += 0.25f * static_cast<float>(volley.Count());
            volley.Add(Show().Wait(time), [role, striker] {
                // The guard's life and strength are read at the moment of the blow, not when the
                // attack was planned.
                if (!striker->isDead) ChangeValue(role, {striker, -striker->GetFinalVal(), striker});
            });
        }
        return volley.End();
    }

    // Strikes of her guards, and guards that the player has killed.
    int _hitCount = 0;
    int beatCount = 0;
};

// A guard that reports its death to the princess when the player has killed it. The cast gives
// null if there is no boss or the boss is of another class, and then nothing is reported.
class BeiTaShouWei : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (!isDead && IsByMe(changeInfo)) {
            const auto mistress = std::dynamic_pointer_cast<BeiTaGongZhu>(Run().Boss());
            if (mistress && mistress->Id() == MonsterIds::BetaPrincess) mistress->GuardBeaten();
        }
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {GetGroupName(), "对附近伤害公主的对象造成大量伤害"}; }
};

}  // namespace

std::vector<MonsterClass> PrincessAndGuards() {
    return {
        MonsterClass::Of<BeiTaGongZhu>("BeiTaGongZhu"),
        MonsterClass::Of<BeiTaShouWei>("BeiTaShouWei"),
    };
}

}  // namespace duskvale
