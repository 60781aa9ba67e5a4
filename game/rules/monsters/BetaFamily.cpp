#include <algorithm>
#include <array>

#include "game/data/ids/AchieveIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/run/EventHandlerProxy.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/TurnTempData.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

std::vector<MonsterPtr> Family() {
    return RunCards().GetMonsters(
        [](const BaseMonster& monster) { return monster.SubType() == MonsterManager::BeiTaGroup; });
}

// The mage lets a fireball grow for some turns, then throws it.
class BeiTaFaShi : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown TurnEffect() override {
        if (++currentTurn != IntAttr("turn")) {
            Show().PlaySound("fireBall1");
            Show().RefreshDecorations(Self());
            return {};
        }
        const RolePtr role = RunCards().GetAliveRandomRole();
        currentTurn = 0;
        Show().RefreshDecorations(Self());
        if (!role) return {};
        Show().PlaySound("fireBall3");
        const CountDown flight = Show().PlayTail("particleFireBallLarge", View(), Board().GetCardView(role), 1.5f);
        return flight.End([this, self = Self(), role] {
            Show().PlaySound("explosive4");
            Show().PlayParticle("particleFireBallExplosion", Board().GetCardView(role));
            ChangeValue(role, Caused(-IntAttr("hurt"), ChangeType::Physical, NatureType::Fire, ChangeWay::Distance));
            if (role != RoleCard::Me) return;
            if (TurnTempData::AddBtfsAttack(dataId) == 3 && !role->isDead)
                Finds::Now().Achievement(AchieveIds::SurvivedThreeMages);
        });
    }
    std::vector<Decoration> Decorations() const override {
        if (currentTurn == 0) return {};
        return {
            {.name = "particleFireBallLargeReady", .at = Pos(), .size = static_cast<float>(currentTurn), .grow = 0.5f}};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(),
                {IntAttr("turn") - currentTurn, RemarkTextColor::Buff},
                "回合后对随机玩家造成",
                {IntAttr("hurt"), RemarkTextColor::Nerf},
                "点火球伤害"};
    }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("ct", currentTurn);
    }

  private:
    // Turns since the last throw.
    int currentTurn = 0;
};

// The priest takes life from a role and heals the family with it.
class BeiTaJiShi : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown TurnEffect() override {
        if (++currentTurn != IntAttr("turn")) return {};
        currentTurn = 0;
        const RolePtr role = RunCards().GetAliveRandomRole();
        if (!role) return {};
        const std::vector<MonsterPtr> family = Family();
        Show().PlaySound("magicTail2");
        const CountDown flight = Show().PlayTail("particleLeafTail", Board().GetCardView(role), View(), 0.5f);
        return flight.End([this, self = Self(), role, family] {
            ChangeValue(role, CausedBySoul(-IntAttr("stealRoleVal")));
            if (!family.empty()) Show().PlaySound("magicTail2");
            Volley volley;
            for (const MonsterPtr& monster : family) Heal(monster, volley);
            return volley.End();
        });
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(),
                "每",
                {IntAttr("turn"), RemarkTextColor::Buff},
                "回合吸取玩家",
                {IntAttr("stealRoleVal"), RemarkTextColor::Nerf},
                "点生命，並使受伤的贝塔生物恢复",
                {IntAttr("resumeHp"), RemarkTextColor::Buff},
                "点生命"};
    }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("ct", currentTurn);
    }

  private:
    static int Missing(const BaseData& card) { return card.GetBaseVal() - card.GetFinalVal(); }
    void Heal(const CardPtr& card, Volley& volley) const {
        if (Missing(*card) <= 0) return;
        const CountDown flight = Show().PlayTail("particleMagicTail", View(), Board().GetCardView(card), 0.5f);
        volley.Add(flight, [this, self = Self(), card] {
            const int heal = std::min(IntAttr("resumeHp"), Missing(*card));
            if (heal > 0) {
                ChangeValue(card, Caused(heal, ChangeType::Magic, NatureType::None, ChangeWay::Distance));
            }
        });
    }

    int currentTurn = 0;
};

// The doctor treats its killer with whatever is at hand.
class BeiTaYiShu : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (const RolePtr killer = isDead ? nullptr : AsRole(changeInfo.sourceOwner)) Treat(killer);
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(),
                "死亡时使玩家随机获得",
                {IntAttr("tagCount"), RemarkTextColor::Buff},
                "种状态，持续",
                {IntAttr("tagTurn"), RemarkTextColor::Buff},
                "回合"};
    }

  private:
    void Treat(const RolePtr& role) const {
        // The last two do good.
        const std::array tagList{&TagIds::LiuXue,    &TagIds::ZhongDu, &TagIds::ZuZhou,   &TagIds::RanShao,
                                 &TagIds::DongShang, &TagIds::HuiFu,   &TagIds::JianShang};
        constexpr int firstGood = 5;
        const int count = IntAttr("tagCount");
        int good = 0;
        for (int i = 0; i < count; ++i) {
            const int index = Dice().Next(static_cast<int>(tagList.size()));
            if (index >= firstGood) ++good;
            role->AddTag(*tagList[static_cast<std::size_t>(index)], IntAttr("tagTurn"));
        }
        if (good == count) Finds::Now().Achievement(AchieveIds::DoctorDidOnlyGood);
        if (good == 0) Finds::Now().Achievement(AchieveIds::DoctorDidOnlyHarm);
    }
};

// While the palace chef cooks, the family is stronger and all food worth more.
class WangGongDaChu : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    void OnShow(const ViewPtr& view) override {
        BaseMonster::OnShow(view);
        Season();
    }
    void OnHide(const ViewPtr& view) override {
        const auto here =
            RunCards().GetMonsters([this](const BaseMonster& monster) { return monster.dataId == dataId; });
        if (here.empty()) RemoveBuff();
        BaseMonster::OnHide(view);
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (!isDead) RemoveBuff();
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(),
                "贝塔家族生物数值",
                {Signed(IntAttr("buffVal")), RemarkTextColor::Nerf},
                "，所有食物牌恢复效果",
                {Signed(IntAttr("foodAddVal")), RemarkTextColor::Buff}};
    }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("familyList", familyCardList);
        json("foodList", foodCardList);
    }

  protected:
    void Listen() override {
        static EventHandlerProxy<BoardRedrawn> redraws(
            [](const CardPtr& card) { static_cast<WangGongDaChu&>(*card).Season(); });
        redraws.AddCard(Self());
    }

  private:
    using Ids = std::vector<int>;

    static std::string Signed(int number) { return (number > 0 ? "+" : "") + std::to_string(number); }

    void Season() {
        if (isDead) return;
        Ids family, food;
        for (const MonsterPtr& monster : Family()) family.push_back(monster->dataId);
        const auto isFood = [](const BaseData& card) { return card.DataType() == CardType::Food; };
        if (RoleCard::Me) {
            for (const NormalCardPtr& card : RoleCard::Me->handCards) {
                if (isFood(*card)) food.push_back(card->dataId);
            }
        }
        for (const CardPtr& card : LivingCards(isFood)) food.push_back(card->dataId);
        Turn(familyCardList, std::move(family), IntAttr("buffVal"));
        Turn(foodCardList, std::move(food), IntAttr("foodAddVal"));
    }
    void RemoveBuff() {
        Turn(familyCardList, {}, IntAttr("buffVal"));
        Turn(foodCardList, {}, IntAttr("foodAddVal"));
    }
    // Raises the new ones and lowers those that have gone. Whoever stays is left alone: a wounded card would not
    // survive being lowered even for a moment.
    void Turn(Ids& held, Ids now, int bonus) const {
        std::sort(now.begin(), now.end());
        const Ids before = std::exchange(held, std::move(now));
        Ids away;
        const auto change = [&](const Ids& ids, const Ids& except, int val) {
            for (int id : ids) {
                if (std::binary_search(except.begin(), except.end(), id)) continue;
                const CardPtr card = Find(id);
                if (!card) away.push_back(id);
                if (!card || card->isDead) continue;
                // What lies under an illusion must not give it away.
                if (RunCards().GetCardByDataId(id) == card)
                    ChangeValue(card, CausedBySoul(val), false);
                else
                    card->ValChange(CausedBySoul(val));
            }
        };
        change(Ids(held), before, bonus);
        change(before, Ids(held), -bonus);
        // One that nobody finds may be on its way, and still has what it got.
        held.insert(held.end(), away.begin(), away.end());
        std::sort(held.begin(), held.end());
    }
    // Also a card for which an illusion stands.
    static CardPtr Find(int id) {
        if (CardPtr card = RunCards().GetCardByDataId(id)) return card;
        for (const MonsterPtr& monster : RunCards().GetMonsters()) {
            const CardPtr covered = monster->Covered();
            if (covered && covered->dataId == id) return covered;
        }
        return nullptr;
    }

    // The data ids of those that it has raised, in order.
    Ids familyCardList;
    Ids foodCardList;
};

}  // namespace

std::vector<MonsterClass> BetaFamily() {
    return {
        MonsterClass::Of<BeiTaFaShi>("BeiTaFaShi"),
        MonsterClass::Of<BeiTaJiShi>("BeiTaJiShi"),
        MonsterClass::Of<BeiTaYiShu>("BeiTaYiShu"),
        MonsterClass::Of<WangGongDaChu>("WangGongDaChu"),
    };
}

}  // namespace duskvale
