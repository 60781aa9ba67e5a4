#include <cstdlib>

#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/EventHandlerProxy.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/TurnFlow.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

// The spider queen spins cards into spiderlings and mushrooms.
class ALaMaSu : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    void Init(const std::vector<int>& param) override {
        BaseMonster::Init(param);
        cd = IntAttr("cd");
    }
    CountDown TurnEffect() override {
        --cd;
        return HasTag(TagIds::XuanYun) || cd >= 0 ? CountDown() : CastSkill();
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (!isDead && IsByMe(changeInfo)) {
            Finds::Now().Achievement(AchieveIds::SpiderQueen);
            if (!RoleCard::Me->isDead && !hasMonsterMaxVal)
                Finds::Now().Achievement(AchieveIds::SpiderQueenSpiderlingsKeptSmall);
        }
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(),
                "每回合将场上的任意一张卡牌变为",
                {"红腹幼蛛", RemarkTextColor::Special},
                "或",
                {"蘑菇", RemarkTextColor::Special}};
    }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("mmv", hasMonsterMaxVal);
        json.WriteOnly("rate", DoubleAttr("rateSpider"));
        json("cd", cd);
    }

    // A spiderling has grown up in her level.
    bool hasMonsterMaxVal = false;

  protected:
    void Listen() override {
        // A step of her talk. The run's log must know it, for without a window she says nothing.
        static EventHandlerProxy<BossActionAlamasu> gifts(
            [](const CardPtr& card) {
                if (card->isDead || !RoleCard::Me) return;
                TurnFlow::Do(PlayerAction::Gift(*RoleCard::Me, CardIds::HongShuiJing), By::Player);
            },
            false);
        gifts.AddCard(Self());
    }

  private:
    CountDown CastSkill() {
        const std::vector<CardPtr> candidates = LivingCards([this](const BaseData& card) {
            const int id = card.Id();
            return id != Id() && id != MonsterIds::Spiderling && id != CardIds::MoGu;
        });
        if (candidates.empty()) return {};
        const ViewPtr view = Board().GetCardView(RandomTools::RandomOne(candidates, &Dice()));
        // Both are made, whichever comes.
        const MonsterPtr spider = CardFactory::CreateMonster(MonsterIds::Spiderling, lv);
        const NormalCardPtr mushroom = CardFactory::CreateCard(CardIds::MoGu);
        const bool isSpider = Dice().NextDouble() < static_cast<float>(DoubleAttr("rateSpider"));
        const CardPtr fresh = isSpider ? CardPtr(spider) : CardPtr(mushroom);
        cd = IntAttr("cd");
        Show().PlaySound("magicTail2");
        return Show().PlayTail("particleALMSTail", View(), view, 1).End([view, fresh] {
            Show().PlayParticle("particleALMSExplosion", view, 1);
            // Whoever stands there by now.
            const CardPtr old = Run().GetBaseData(view->gridPos, true);
            if (!fresh || !old || old->IsRole() || !Run().ReplaceCard(old, fresh)) return;
            Show().PlaySound("spider");
            // The turn goes on while it still takes shape.
            Board().DoReplaceEffect(view, fresh);
        });
    }

    // Turns until she spins again.
    int cd = 0;
};

// The spiderling grows. The one who kills it hits the queen with it.
class HongFuYouZhu : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown TurnEffect() override {
        const int most = IntAttr("maxVal");
        if (HasTag(TagIds::XuanYun) || GetFinalVal() >= most) return {};
        ValChangeInfo growth = CausedBySoul(IntAttr("turnAdd"));
        growth.max = most;
        Show().PlaySound("spider");
        Show().PlaySound("magic6");
        ChangeValue(Self(), growth, false);
        Show().PlayBurst(Burst::Upgrade, View(), {0.8f, 0.6f, 0.2f, 0.5f});
        return {};
    }
    ValChangeResult DoValChange(const ValChangeInfo& info) override {
        const bool wasDead = isDead;
        ValChangeResult result = BaseMonster::DoValChange(info);
        const auto mother = LevelQueen();
        if (mother && GetFinalVal() >= IntAttr("maxVal")) mother->hasMonsterMaxVal = true;
        const bool isByMonster = info.sourceOwner && info.sourceOwner->IsMonster();
        if (!wasDead && isDead && !isByMonster) result.cd = AttackBoss(std::abs(result.changeVal));
        return result;
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (isDead) return {};
        BaseMonster::Die(changeInfo);
        // Nothing is left of one that was hit: that strike has its own strength.
        return AsRole(changeInfo.sourceOwner) ? AttackBoss(GetFinalVal()) : CountDown();
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(),
                "每回合增加",
                {IntAttr("turnAdd"), RemarkTextColor::Nerf},
                "点攻击(最多",
                IntAttr("maxVal"),
                ")，死亡时对阿拉马苏造成",
                {GetFinalVal(), RemarkTextColor::Buff},
                "点伤害"};
    }

  private:
    static std::shared_ptr<ALaMaSu> LevelQueen() { return std::dynamic_pointer_cast<ALaMaSu>(Run().Boss()); }
    CountDown AttackBoss(int hurt) const {
        const auto mother = LevelQueen();
        if (hurt == 0 || !mother || mother->Id() != MonsterIds::SpiderQueen) return {};
        const ViewPtr target = Board().GetCardView(CardPtr(mother));
        Show().PlaySound("magicTail2");
        const CountDown flight = Show().PlayTail("particleALMSHurtTail", View(), target, 0.75f);
        return Volley::One(flight, [this, self = Self(), mother, hurt] {
            Show().PlayParticle("particleALMSExplosion", Board().GetCardView(CardPtr(mother)), 0.75f);
            ChangeValue(mother, Caused(-hurt, ChangeType::Physical, NatureType::None, ChangeWay::Distance));
            Show().PlaySound("hurt2");
        });
    }
};

// A spiderling that hunts snails.
class HongFuYouZhu2 : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown TurnEffect() override {
        if (HasTag(TagIds::XuanYun)) return {};
        const auto snails = Run().GetMonsters([this](const BaseMonster& monster) {
            return monster.Id() == MonsterIds::Snail && Distance(*this, monster) <= 1;
        });
        if (!snails.empty()) return Hunt(RandomTools::RandomOne(snails, &Dice()));
        const int goal = IntAttr("maxVal");
        if (GetFinalVal() < goal) ValChange(Caused(IntAttr("turnAdd")));
        if (GetFinalVal() == goal) Finds::Now().Achievement(AchieveIds::SpiderlingGrownUp);
        return {};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {"主动攻击蜗牛生物"}; }

  private:
    CountDown Hunt(const MonsterPtr& prey) {
        const float delay = static_cast<float>(Dice().NextDouble());
        return Show()
            .Wait(delay)
            .End([this, self = Self(), prey] {
                Show().PlaySound("hurt2");
                return Show().PlayLunge(View(), Board().GetCardView(prey));
            })
            .End([this, self = Self(), prey] {
                Show().PlaySound("blood");
                Show().PlayParticle("particleALMSExplosion", Board().GetCardView(prey), 0.75f);
                const int mine = GetFinalVal(), theirs = prey->GetFinalVal();
                ChangeValue(prey, Caused(-mine));
                ChangeValue(self, {prey, -theirs, prey});
            });
    }
};

}  // namespace

std::vector<MonsterClass> Spiders() {
    return {
        MonsterClass::Of<ALaMaSu>("ALaMaSu"),
        MonsterClass::Of<HongFuYouZhu>("HongFuYouZhu"),
        MonsterClass::Of<HongFuYouZhu2>("HongFuYouZhu2"),
    };
}

}  // namespace duskvale
