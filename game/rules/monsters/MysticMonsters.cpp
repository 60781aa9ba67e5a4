/*
 * Defines three monsters that react to the roles around them: one swaps places at its turn, one
 * answers a hit, one acts at its death. Each overrides a single rule method and leaves the rest to
 * its base class. MysticMonsters() pairs the classes with the names they are registered under.
 */
#include <algorithm>

#include "game/data/ids/AchieveIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/HandCardMonster.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RandomTools.h"

// Three monsters with one trick each.
namespace duskvale {
namespace {

// Runs from every role that comes near, as far as it can.
class MiShiDouDou : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    // Picks one role at distance 1 by the dice, looks for the card farthest from it and swaps
    // places with that card. isMoved is set before the swap and cleared when it ends, so a second
    // call during the swap does nothing.
    CountDown TurnEffect() override {
        if (isMoved || isDead) return {};
        const auto near = Run().GetRoles([this](const RoleCard& role) { return Distance(*this, role) == 1; });
        if (near.empty()) return {};
        const RolePtr role = RandomTools::RandomOne(near, &Dice());
        const CardPtr target = FarthestFrom(*role);
        if (!target) return {};
        isMoved = true;
        // The captured self keeps the monster alive until the swap has ended, because the callback
        // uses its members.
        return CardUtils::CardExchangeByPosi(Pos(), target->Pos()).End([this, self = Self()] {
            if (!isDead) Say("monster.mishidoudou.talk", 3, nullptr);
            isMoved = false;
        });
    }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {GetGroupName(), "每当玩家靠近就会瞬移到最远的位置"}; }

  private:
    bool isMoved = false;
};

// Throws ranged hits back.
class MiShiFaPao : public HandCardMonster {
  public:
    using HandCardMonster::HandCardMonster;

    // A ranged change from a role does not reach the base method, so this monster's value stays as
    // it was. The same amount goes back as dark magic: a hit of -6 sends -6 to the role. Other
    // changes take the normal path.
    ValChangeResult DoValChange(const ValChangeInfo& info) override {
        const RolePtr role = AsRole(info.sourceOwner);
        if (info.way != ChangeWay::Distance || !role) return HandCardMonster::DoValChange(info);
        const ViewPtr target = Board().GetCardView(role);
        Show().PlaySound("immune");
        Show().PlayParticle("particleImmune", View());
        const ValChangeInfo echo = Caused(info.val, ChangeType::Magic, NatureType::Dark);
        const CountDown flight = Show().PlayTail("particleReflectTail", View(), target, 0.5f);
        // The result tells the caller that the change did not count, yet its countdown still
        // carries the flight and the blow to the role.
        ValChangeResult refused = ValChangeResult::InValid();
        refused.cd = Volley::One(flight, [role, target, echo] {
            Show().PlayParticle("particleReflectExplosion", target);
            Show().Shake(target);
            const CountDown after = ChangeValue(role, echo).cd;
            if (role == RoleCard::Me) Finds::Now().Achievement(AchieveIds::HitByReflectedShot);
            return after;
        });
        return refused;
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = HandCardMonster::GetSkillRemark_ZH_CN();
        return text += {"，", "反弹远程伤害"};
    }
};

// Takes a card of its killer with it.
class MiShiFuZhou : public HandCardMonster {
  public:
    using HandCardMonster::HandCardMonster;

    // isDead is read before the base method runs, so a second call for the same death takes no
    // further card. A killer that is no role, or has an empty hand, loses nothing.
    CountDown Die(const ValChangeInfo& changeInfo) override {
        const RolePtr killer = isDead ? nullptr : AsRole(changeInfo.sourceOwner);
        if (killer && !killer->handCards.empty()) {
            Run().RemoveHandCard(killer, RandomTools::RandomOne(killer->handCards, &Dice()));
        }
        return HandCardMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = HandCardMonster::GetSkillRemark_ZH_CN();
        return text += {"，", "死亡后摧毁玩家一张手牌"};
    }
};

}  // namespace

std::vector<MonsterClass> MysticMonsters() {
    return {
        MonsterClass::Of<MiShiDouDou>("MiShiDouDou"),
        MonsterClass::Of<MiShiFaPao>("MiShiFaPao"),
        MonsterClass::Of<MiShiFuZhou>("MiShiFuZhou"),
    };
}

}  // namespace duskvale
