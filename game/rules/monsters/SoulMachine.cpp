#include <cstdlib>

#include "game/data/ids/AchieveIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/run/EventHandlerProxy.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/RunLog.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

// Turns up beside a role, charges, and discharges in its next turn over all that is around it.
class LingHunJiXie : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown TurnEffect() override {
        if (isDead || HasTag(TagIds::XuanYun)) return {};
        return isReady ? Discharge() : TryMove();
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (isDead) return {};
        Finds::Now().Achievement(AchieveIds::SoulMachine);
        if (RoleCard::Me && !RoleCard::Me->isDead && _hitPlayerTimes == 0)
            Finds::Now().Achievement(AchieveIds::SoulMachineNeverHit);
        return BaseMonster::Die(changeInfo);
    }
    // The warning over the cells that it will reach; the flash when it discharges.
    std::vector<Decoration> Decorations() const override {
        if (attackType == None) return {};
        std::vector<std::string> parts = {isReady ? "lightCircle1" : "lightCircle2"};
        if (isReady && HitsBeside()) parts.push_back("warningCross1");
        if (isReady && HitsDiagonal()) parts.push_back("warningCross2");
        return {{"particleElectricAttack", Pos(), parts, 1, {}, isReady ? "thunder3" : ""}};
    }
    ColorTexts GetRemark_ZH_CN() const override { return {"高级私人电疗师，坚信电疗可以治疗一切"}; }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(),
                "高级私人电疗师，瞬移并向四周放出电流，造成",
                {IntAttr("hurtHp"), RemarkTextColor::Buff},
                "点伤害。"};
    }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("linghunjixieReady", isReady);
        json("hpt", _hitPlayerTimes);
        json("pkc", _playerKillCount);
    }

  protected:
    void Listen() override {
        static EventHandlerProxy<CardDieData> deaths(
            [](const CardPtr& card, const CardDieData& death) { static_cast<LingHunJiXie&>(*card).CountKill(death); },
            false);
        deaths.AddCard(Self());
        // Who is revived need not fear what was meant for him before.
        static EventHandlerProxy<RunOver> ends(
            [](const CardPtr& card) { static_cast<LingHunJiXie&>(*card).LoseCharge(); }, false);
        ends.AddCard(Self());
    }

  private:
    enum Pattern { None = -1, Beside = 0, Diagonal = 1, Both = 2 };
    bool HitsBeside() const { return attackType == Beside || attackType == Both; }
    bool HitsDiagonal() const { return attackType == Diagonal || attackType == Both; }

    CountDown TryMove() {
        if (Dice().NextDouble() > 0.3f) {
            if (Dice().NextDouble() > 0.5) Say("monster.lhjx.wait", 4);
            return {};
        }
        const RolePtr role = RunCards().GetAliveRandomRole();
        if (!role) {
            RunLog("没有找到角色");
            return {};
        }
        const auto near = LivingCards([&role](const BaseData& card) { return Distance(card, *role) == 1; });
        if (near.empty()) return {};
        const CardPtr other = RandomTools::RandomOne(near, &Dice());
        return CardUtils::CardExchange(Self(), other).End([this, self = Self()] { Charge(); });
    }
    void Charge() {
        if (isDead) return;
        // 1 and 2, 3 and 4, or 5.
        const int draw = Aside().Next(1, 6);
        attackType = static_cast<Pattern>((draw - 1) / 2);
        RunLog("rate , attackType = ", draw, ", ", attackType);
        isReady = true;
        Say("monster.lhjx.talk", 5, nullptr);
        Show().RefreshDecorations(Self());
    }
    void LoseCharge() {
        isReady = false;
        attackType = None;
        Show().RefreshDecorations(Self());
    }
    CountDown Discharge() {
        isReady = false;
        std::vector<CardPtr> targets;
        if (HitsBeside())
            targets = RunCards().GetBaseData([this](const BaseData& card) { return Distance(*this, card) == 1; });
        if (HitsDiagonal()) {
            const auto diagonal = RunCards().GetBaseData([this](const BaseData& card) {
                return std::abs(card.row - row) == 1 && std::abs(card.col - col) == 1;
            });
            targets.insert(targets.end(), diagonal.begin(), diagonal.end());
        }
        Show().RefreshDecorations(Self());
        Show().PlaySound("thunder2");
        Show().PlaySound("thunder", 0.5f);
        Show().PlaySound("light_x3");
        Volley::AtOnce([&] {
            for (const CardPtr& target : targets) {
                if (target->isDead) continue;
                Show().PlayParticle("particleElectricHit", Board().GetCardView(target));
                ChangeValue(target, Caused(-IntAttr("hurtHp")));
                if (target->IsRole()) ++_hitPlayerTimes;
            }
        });
        return Show().Wait(1).End([this, self = Self()] {
            attackType = None;
            Show().RefreshDecorations(self);
        });
    }
    // Monsters that the player let it weaken and others finished.
    void CountKill(const CardDieData& death) {
        if (!death.sourceOwner || !death.sourceOwner->IsMonster() || !death.card->IsMonster()) return;
        if (death.card->CheckEffectedByDId(dataId) && ++_playerKillCount == 10)
            Finds::Now().Achievement(AchieveIds::SoulMachineTenBystanders);
    }

    // Charged: it discharges in its next turn.
    bool isReady = false;
    Pattern attackType = None;
    int _hitPlayerTimes = 0;
    int _playerKillCount = 0;
};

}  // namespace

std::vector<MonsterClass> SoulMachine() {
    return {MonsterClass::Of<LingHunJiXie>("LingHunJiXie")};
}

}  // namespace duskvale
