#include <algorithm>

#include "game/data/ids/AchieveIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/EventHandlerProxy.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/tags/TagIds.h"

// Small monsters of the blue flame and of fire.
namespace duskvale {
namespace {

// Monsters beside the attendant can freeze.
class LanYanShiCong : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    void OnShow(const ViewPtr& view) override {
        BaseMonster::OnShow(view);
        if (!isDead) Mark();
        Show().RefreshDecorations(Self());
    }
    void OnHide(const ViewPtr& view) override {
        // One that only changes its place goes on where it comes to stand.
        if (Run().GetBaseData(Pos()) != Self()) Unmark();
        BaseMonster::OnHide(view);
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (!isDead) Unmark();
        return BaseMonster::Die(changeInfo);
    }
    std::vector<Decoration> Decorations() const override { return {{"freezeEffect", Pos()}}; }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {GetGroupName(), "周围怪物卡牌获得冻结能力"}; }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("ec", effectCards);
    }

  protected:
    void Listen() override {
        static EventHandlerProxy<BoardRedrawn> redraws(
            [](const CardPtr& card) { std::static_pointer_cast<LanYanShiCong>(card)->AddFreeze(); });
        redraws.AddCard(Self());
    }

  private:
    void AddFreeze() {
        if (isDead) return;
        std::vector<int> near;
        for (const MonsterPtr& monster : Run().GetMonsters()) {
            const int group = monster->SubType();
            const bool isKin = group == MonsterManager::LanYanGroup || group == MonsterManager::HuoYanGroup;
            if (!isKin && Distance(*this, *monster) < 2) near.push_back(monster->dataId);
        }
        std::sort(near.begin(), near.end());
        // Those that stay beside it keep the tag all the while.
        std::erase_if(effectCards, [&near](int id) { return std::binary_search(near.begin(), near.end(), id); });
        Unmark();
        effectCards = near;
        Mark();
    }
    void Mark() const {
        for (int id : effectCards) {
            const CardPtr card = Run().GetCardByDataId(id);
            if (card && !card->HasTag(TagIds::DongJie)) card->AddTag(TagIds::DongJie, -1, true);
        }
    }
    // Those beside another attendant keep the tag.
    void Unmark() const {
        for (int id : effectCards) {
            const CardPtr card = Run().GetCardByDataId(id);
            if (!card) continue;
            const auto keepers = Run().GetMonsters([&](const BaseMonster& other) {
                return other.Id() == Id() && other.dataId != dataId && Distance(other, *card) < 2;
            });
            if (keepers.empty()) card->RemoveTag(TagIds::DongJie);
        }
    }

    // The data ids of the monsters that it covers, in order.
    std::vector<int> effectCards;
};

// Its death strengthens all that is of the blue flame.
class LanYanJingLing : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (isDead) return {};
        const bool isStunned = HasTag(TagIds::XuanYun);
        BaseMonster::Die(changeInfo);
        if (isStunned) return {};
        const std::vector<MonsterPtr> kin = Run().GetMonsters([](const BaseMonster& monster) {
            return monster.SubType() == MonsterManager::LanYanGroup && monster.ValEnable();
        });
        if (kin.empty()) return {};
        Show().PlaySound("magicTail");
        const ValChangeInfo gift = Caused(IntAttr("addVal"), ChangeType::Soul, NatureType::Ice, ChangeWay::Distance);
        Volley volley;
        for (const MonsterPtr& card : kin) {
            volley.Add(Show().PlayTail("particleAquaTail", View(), Board().GetCardView(card), 0.75f), [card, gift] {
                Show().PlayParticle("particleLightExplosionBlue", Board().GetCardView(card));
                ChangeValue(card, gift, false);
            });
        }
        return volley.End();
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(), "死亡后使所有蓝焰生物数值+", IntAttr("addVal")};
    }
};

// Sets roles on fire, and may explode.
class HuoJingLing : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown TurnEffect() override {
        if (HasTag(TagIds::XuanYun)) return {};
        const auto roles =
            Run().GetRoles([](const RoleCard& role) { return !role.isDead && !role.HasTag(TagIds::RanShao); });
        if (roles.empty()) return {};
        const RolePtr role = RandomTools::RandomOne(roles, &Dice());
        if (Dice().NextDouble() < DoubleAttr("burningRate")) {
            Show().PlaySound("fireBall1");
            return Show().PlayTail("particleFireBallSmall", View(), Board().GetCardView(role), 1).End([role] {
                role->AddTag(TagIds::RanShao, 5);
            });
        }
        if (Dice().NextDouble() < DoubleAttr("explosionRate")) Explode();
        return {};
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (!isDead && changeInfo.sourceOwner && changeInfo.sourceOwner == RoleCard::Me) {
            Finds::Now().Achievement(AchieveIds::FireSpiritPutOut);
        }
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(),
                "每回合有几率点燃玩家，随时可能爆炸，对周围范围造成",
                {IntAttr("explosionHurt"), RemarkTextColor::Nerf},
                "点伤害，免疫火焰伤害"};
    }

  private:
    void Explode() {
        const auto monsters =
            Run().GetMonsters([this](const BaseMonster& monster) { return Distance(*this, monster) < 2; });
        const int hurt = IntAttr("explosionHurt");
        Show().PlaySound("explosive2");
        Show().PlayEffect(CardEffectName::Bomb, View(), 1.5f);
        Show().PlayParticle("particleFireBallExplosion", View());
        Volley::AtOnce([&] {
            for (const MonsterPtr& monster : monsters) {
                const ViewPtr view = Board().GetCardView(monster);
                if (monster->SubType() == MonsterManager::HuoYanGroup) {
                    Show().PlayStamp(Stamp::Immune, view);
                    continue;
                }
                Show().PlayParticle("particleFireBallExplosion", view);
                ChangeValue(monster, Caused(-hurt, ChangeType::Physical, NatureType::Fire));
            }
            for (const RolePtr& role :
                 Run().GetRoles([this](const RoleCard& role) { return !role.isDead && Distance(*this, role) < 2; })) {
                Show().PlayParticle("particleFireBallExplosion", Board().GetCardView(role));
                ChangeValue(role, Caused(-hurt));
                role->AddTag(TagIds::RanShao, 5);
            }
        });
    }
};

// In a daily challenge its light flies to the goal that it counts for.
class GuiHuo : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown Die(const ValChangeInfo& changeInfo) override {
        const bool counts = Run().IsChallenge() && AsRole(changeInfo.sourceOwner);
        if (!isDead && counts) {
            const ViewPtr from = View() ? View() : Board().GetCardView(RoleCard::Me);
            Show().PlaySound("magic7");
            Show().PlayParticle("particleLightExplosionBlue", from);
            Show().PlayTail("particleCrystalTailBlue", from, Spot::Goal(), 1.2f);
        }
        return BaseMonster::Die(changeInfo);
    }
};

}  // namespace

std::vector<MonsterClass> FlameMonsters() {
    return {
        MonsterClass::Of<LanYanShiCong>("LanYanShiCong"),
        MonsterClass::Of<LanYanJingLing>("LanYanJingLing"),
        MonsterClass::Of<HuoJingLing>("HuoJingLing"),
        MonsterClass::Of<GuiHuo>("GuiHuo"),
    };
}

}  // namespace duskvale
