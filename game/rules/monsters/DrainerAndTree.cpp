/*
 * Holds two monsters that act at the turn. The drainer takes value from a random living role,
 * keeps the sum of what it really took, and sends that sum to its killer when it dies. The tree
 * rolls a die each turn and, when it goes off, hurts and burns its neighbours and spends its own
 * value in the same volley.
 */
#include <cstdlib>

#include "game/data/ids/AchieveIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

// Drains the roles every turn. Its killer gets back all that it took.
class ShiMo : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown TurnEffect() override {
        const RolePtr role = RunCards().GetAliveRandomRole();
        if (!role) return {};
        Show().PlaySound("magicTail2");
        Show().PlayBurst(Burst::CardTurn, View(), BaseColor());
        const CountDown flight = Show().PlayTail("particleMagicTail", Board().GetCardView(role), View(), 0.5f);
        // The drain happens when the tail arrives, so the role is asked again whether it still
        // lives. Holding self keeps the drainer in memory until then, because the block uses its
        // members.
        return flight.End([this, self = Self(), role] {
            if (role->isDead) return;
            // The result reports a loss as a negative number, so subtracting it raises the count:
            // -3 adds 3. Counting the reported change and not "stealVal" keeps the debt equal to
            // what was taken.
            _stolenCount -= ChangeValue(role, CausedBySoul(-IntAttr("stealVal"))).changeVal;
            if (RoleCard::Me && RoleCard::Me->isDead) Finds::Now().Achievement(AchieveIds::KilledByDrainer);
        });
    }
    // The base death comes first. The killer may be any card here, not just a role, and without
    // one the stolen value is not paid back.
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (isDead) return {};
        BaseMonster::Die(changeInfo);
        const CardPtr killer = changeInfo.sourceOwner;
        if (!killer) return {};
        Show().PlaySound("magicTail2");
        const CountDown flight = Show().PlayTail("particleMagicTail", View(), Board().GetCardView(killer), 0.5f);
        // The gift is worked out now and stored in the block, so its size is settled at death and
        // not on arrival.
        return Volley::One(flight, [killer, gift = Caused(_stolenCount)] { ChangeValue(killer, gift); });
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(),
                "每回合吸取",
                {IntAttr("stealVal"), RemarkTextColor::Nerf},
                "点生命（真实伤害），死亡时返还吸取的",
                {_stolenCount, RemarkTextColor::Buff},
                "点生命值"};
    }
    // The count is kept with the monster's data, so that a restored drainer still knows what it
    // owes.
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("sc", _stolenCount);
    }

  private:
    int _stolenCount = 0;
};

// The tree may explode at any time, and burns everybody around it.
class BaoZhaShu : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    // A new roll is made each turn, with no memory of earlier ones; a "rate" of 1 sets the tree
    // off at once.
    CountDown TurnEffect() override {
        if (Dice().NextDouble() <= DoubleAttr("rate")) Explode();
        return {};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {GetGroupName(), "随时可能爆炸，免疫火焰伤害"}; }

  private:
    void Explode() {
        // Takes monsters and roles in the eight cells around the tree. The list is made before
        // anything is hurt, so deaths in the volley do not change who is hit.
        const auto targets = RunCards().GetBaseData([this](const BaseData& card) {
            return &card != this && !card.isDead && (card.IsMonster() || card.IsRole()) &&
                   std::abs(card.row - row) <= 1 && std::abs(card.col - col) <= 1;
        });
        Show().PlaySound("explosive2");
        Show().PlayEffect(CardEffectName::Bomb, View());
        Volley::AtOnce([&] {
            for (const CardPtr& target : targets) {
                Show().PlayParticle("particleFireBallExplosion", Board().GetCardView(target));
                ChangeValue(target, Caused(-IntAttr("hurtVal"), ChangeType::Physical, NatureType::Fire));
                // Asked after the hit, so that a target killed by it gets no burning tag. Monsters
                // of the fire group take the hit like the others but do not burn.
                const bool burns = target->SubType() != MonsterManager::HuoYanGroup && !target->isDead;
                if (burns) target->AddTag(TagIds::RanShao, 5);
            }
            // The tree pays with its whole value: at 12 the change is -12, which leaves 0.
            ValChange(CausedBySoul(-GetFinalVal()));
        });
    }
};

}  // namespace

std::vector<MonsterClass> DrainerAndTree() {
    return {
        MonsterClass::Of<ShiMo>("ShiMo"),
        MonsterClass::Of<BaoZhaShu>("BaoZhaShu"),
    };
}

}  // namespace duskvale
