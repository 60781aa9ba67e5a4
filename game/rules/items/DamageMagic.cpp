#include <algorithm>

#include "game/data/ids/AchieveIds.h"
#include "game/framework/sound/GlobalVolumeManager.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/cards/generic/GenericCards.h"
#include "game/rules/items/ItemFamilies.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/EventHandlerProxy.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

std::vector<CardPtr> Select(const CardFilterCfg* selector, const CardPtr& user) {
    return selector ? Run().GetBaseData(*selector, user) : std::vector<CardPtr>();
}

// Dark missiles: the more cards in the hand, the more of them.
class AnHeiFeiDanMagic : public AddTagCard {
  public:
    using AddTagCard::AddTagCard;

    bool ValEnable() const override { return true; }
    int GetBaseVal() const override { return IntAttr("val"); }
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        AddTagCard::CardEffect(cardView, user);
        int count = IntAttr("count");
        if (const RolePtr role = AsRole(user)) count += static_cast<int>(role->handCards.size());
        const ValChangeInfo hit(Self(), -GetFinalVal(), user, ChangeType::Magic, NatureType::Dark, ChangeWay::Distance);
        const ViewPtr from = Board().GetCardView(user);
        Volley volley;
        for (const CardPtr& target :
             RandomTools::Sampling(Select(CfgAttr<CardFilterCfg>("selector"), user), count, &Run().Random)) {
            const CountDown flight = Show().Wait(0.125f * static_cast<float>(volley.Count())).End([from, target] {
                Show().PlaySound("magicPath3");
                return Show().PlayMissile(Missile::DarkArrow, from, Board().GetCardView(target));
            });
            volley.Add(flight, [target, hit] {
                Show().PlayParticle("particleShieldHurt", Board().GetCardView(target));
                return ChangeValue(target, hit).cd;
            });
        }
        return volley.End();
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = {
            "随机对手牌数量+", IntAttr("count"), "的目标造成", {GetFinalVal(), RemarkTextColor::Buff}, "点伤害"};
        const ColorTexts tags = AddTagCard::GetSkillRemark_ZH_CN();
        if (!tags.empty()) text.push_back(",");
        return text += tags;
    }
};

// Ice rains on every enemy, and breaks equipment that lies about.
class BingYuMagic : public NormalCard {
  public:
    using NormalCard::NormalCard;

    bool ValEnable() const override { return true; }
    int GetBaseVal() const override { return IntAttr("val"); }
    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        Show().PlaySound("iceFall");
        Show().ShakeScreen(1, 0.05f);
        Board().SetTemperature(TemperatureEffect::Cold);
        Show().PlayParticle("particleIceFall", Spot::Middle(), 3);
        Show().Wait(2).End([] { Board().SetTemperature(TemperatureEffect::Normal); });
        const int hurt = GetFinalVal();
        if (hurt <= 0) return {};
        BaseMapData& run = Run();
        std::vector<Drop> drops;
        const auto rainOn = [&](const std::vector<CardPtr>& targets, int damage) {
            for (const CardPtr& target : targets)
                drops.push_back({static_cast<float>(run.Random.NextDouble()), target, damage});
        };
        rainOn(run.GetBaseData([&user](const BaseData& card) { return IsEnemy(card, user); }), hurt);
        if (const int equipHurt = IntAttr("equipHurtVal"); equipHurt > 0) {
            rainOn(run.GetBaseData(
                       [](const BaseData& card) { return !card.isDead && card.DataType() == CardType::Equip; }),
                   equipHurt);
        }
        std::stable_sort(drops.begin(), drops.end(), [](const Drop& a, const Drop& b) { return a.delay < b.delay; });
        Volley volley;
        for (const Drop& drop : drops) {
            const ValChangeInfo hit(Self(), -drop.hurt, user, ChangeType::Magic, NatureType::Ice, ChangeWay::Space);
            volley.Add(Show().Wait(drop.delay), [target = drop.target, hit] { return ChangeValue(target, hit).cd; });
        }
        return volley.End();
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = {"对场上所有敌对单位造成", {GetFinalVal(), RemarkTextColor::Buff}, "点伤害"};
        const int equipHurt = IntAttr("equipHurtVal");
        if (equipHurt <= 0) return text;
        return text += {",并对场上所有武器和护甲造成", {equipHurt, RemarkTextColor::Buff}, "点伤害"};
    }

  private:
    struct Drop {
        float delay;
        CardPtr target;
        int hurt;
    };
    // Families of monsters spare each other.
    static bool IsEnemy(const BaseData& card, const CardPtr& user) {
        if (&card == user.get() || !(card.IsRole() || card.IsMonster())) return false;
        if (user->IsRole()) return true;
        if (!user->IsMonster()) return false;
        return !card.IsMonster() || user->SubType() == 0 || card.SubType() != user->SubType();
    }
};

// Fireballs on the targets that the player picks.
class HuoQiuShuMagic : public NormalCard {
  public:
    using NormalCard::NormalCard;

    bool ValEnable() const override { return true; }
    int GetBaseVal() const override { return IntAttr("val"); }
    std::vector<InitTagVo> ExistTags() const override {
        const auto* tag = CfgAttr<InitTagVo>("addTag");
        return tag ? std::vector{*tag} : std::vector<InitTagVo>();
    }
    std::vector<CardPtr> Targets(const RolePtr& role) const override {
        return Select(CfgAttr<CardFilterCfg>("selector"), role);
    }
    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        const RolePtr role = AsRole(user);
        if (!role || role->HasTag(TagIds::DianKuang)) return {};
        const std::vector<CardPtr> candidates = Targets(role);
        if (candidates.empty()) return {};
        return Board()
            .GetTargets(role, candidates, IntAttr("count"), 0)
            .End([this, self = Self(), role](const auto& views) { return Throw(views, role); });
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const auto* selector = CfgAttr<CardFilterCfg>("selector");
        ColorTexts text = {"对指定", IntAttr("count"),
                           "个",     selector ? selector->remark : "",
                           "造成",   {GetFinalVal(), RemarkTextColor::Nerf},
                           "点伤害"};
        for (const InitTagVo& tag : ExistTags()) {
            text += {",并为目标添加", {tag.GetTagDisplayName(), RemarkTextColor::Special}};
        }
        return text;
    }

  private:
    CountDown Throw(const std::vector<ViewPtr>& views, const RolePtr& role) const {
        PlaySound(CfgAttr<SoundPlayCfgVo>("castSound"));
        const ViewPtr from = Board().GetCardView(role);
        Volley volley;
        for (const ViewPtr& view : views) {
            const float delay = static_cast<float>(DoubleAttr("delay")) * static_cast<float>(volley.Count());
            const CountDown flight = Show()
                                         .Wait(delay)
                                         .End([this, self = Self(), view, from] { return Play("tail", view, from); })
                                         .End([this, self = Self(), view, from] {
                                             PlaySound(CfgAttr<SoundPlayCfgVo>("hitSound"));
                                             return Play("particles", view, from);
                                         });
            volley.Add(flight, [this, self = Self(), card = view->c, role] { return Burn(card, role); });
        }
        return volley.End();
    }
    CountDown Burn(const CardPtr& target, const RolePtr& role) const {
        const auto* cfg = CfgAttr<ChangeTypeValCfg>("valchange");
        const ChangeTypeValCfg kind = cfg ? *cfg : ChangeTypeValCfg();
        const ValChangeResult result =
            ChangeValue(target, {Self(), -GetFinalVal(), role, kind.changeType, kind.natureType, kind.changeWay});
        if (target && !target->isDead && result.changeVal != 0) GiveTags(target, ExistTags());
        return result.cd;
    }
    CountDown Play(const char* effect, const ViewPtr& view, const ViewPtr& from) const {
        const auto* cfg = CfgAttr<PlayParticlesCfg>(effect);
        return cfg ? Show().PlayParticles(*cfg, view, from) : CountDown();
    }
};

// Magic daggers: each magic card of the turn makes them stronger.
class MoFaBiShouMagic : public NormalCard {
  public:
    using NormalCard::NormalCard;

    bool ValEnable() const override { return true; }
    bool ShowBuffed() const override { return GameData::GetTurnCastMagicTotal() > 0; }
    int GetBaseVal() const override { return IntAttr("val"); }
    void Init(const std::vector<int>& /*initParam*/) override {
        _nowMagicCount = BaseMapData::isGaming ? GameData::GetTurnCastMagicTotal() : 0;
        extraVal = _nowMagicCount * IntAttr("addVal");
    }
    void OnShow(const ViewPtr& view) override {
        Listen();
        NormalCard::OnShow(view);
    }
    void OnHide(const ViewPtr& /*view*/) override {
        MagicCast().RemoveCard(Self());
        Operated().RemoveCard(Self());
    }
    void LoadSuc() override {
        NormalCard::LoadSuc();
        Listen();
    }
    CountDown TurnOver() override {
        ResetCardBuff();
        return NormalCard::TurnOver();
    }
    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        const ValChangeInfo hit(Self(), -GetFinalVal(), user, ChangeType::Magic, NatureType::None, ChangeWay::Distance);
        const auto targets =
            RandomTools::Sampling(Select(CfgAttr<CardFilterCfg>("selector"), user), IntAttr("count"), &Run().Random);
        Volley volley;
        for (const CardPtr& target : targets) {
            const ViewPtr view = Board().GetCardView(target);
            const CountDown flight = Show().PlayMissile(Missile::MagicSword, Board().GetCardView(user), view);
            volley.Add(flight, [target, hit] { return ChangeValue(target, hit).cd; });
        }
        if (!targets.empty()) PlaySound(CfgAttr<SoundPlayCfgVo>("sound"));
        return volley.End();
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const auto* selector = CfgAttr<CardFilterCfg>("selector");
        return {"对场上随机",
                {IntAttr("count"), RemarkTextColor::Other},
                "个" + (selector ? selector->remark : "") + "造成",
                {GetFinalVal(), RemarkTextColor::Nerf},
                "点伤害,本回合(移动前)每使用一张法术牌则伤害加",
                {IntAttr("addVal"), RemarkTextColor::Nerf}};
    }
    void Members(engine::JsonMembers& json) override {
        NormalCard::Members(json);
        json("mc", _nowMagicCount);
    }

  private:
    void Listen() {
        MagicCast().AddCard(Self());
        Operated().AddCard(Self());
    }
    // Both come after whoever counts the magic cards.
    static EventHandlerProxy<CardEffectData>& MagicCast() {
        static EventHandlerProxy<CardEffectData> proxy(
            [](const CardPtr& card, const CardEffectData& cast) {
                std::static_pointer_cast<MoFaBiShouMagic>(card)->ResetCardBuff(cast.user);
            },
            false, -1);
        return proxy;
    }
    static EventHandlerProxy<OperatorData>& Operated() {
        static EventHandlerProxy<OperatorData> proxy(
            [](const CardPtr& card) { std::static_pointer_cast<MoFaBiShouMagic>(card)->ResetCardBuff(); }, false, -1);
        return proxy;
    }
    void ResetCardBuff(const CardPtr& caster = nullptr) {
        const int count = GameData::GetTurnCastMagicTotal();
        const int change = (count - _nowMagicCount) * IntAttr("addVal");
        if (count == _nowMagicCount) return;
        _nowMagicCount = count;
        ValChange({Self(), change, Self(), ChangeType::Magic, NatureType::None, ChangeWay::Distance});
        if (caster == RoleCard::Me && GetFinalVal() > 5) Finds::Now().Achievement(AchieveIds::SharpMagicDagger);
    }

    // The magic cards of this turn that its value counts already.
    int _nowMagicCount = 0;
};

}  // namespace

std::vector<NormalCardClass> DamageMagic() {
    return {
        NormalCardClass::Of<AnHeiFeiDanMagic>("magic.AnHeiFeiDanMagic"),
        NormalCardClass::Of<BingYuMagic>("magic.BingYuMagic"),
        NormalCardClass::Of<HuoQiuShuMagic>("magic.HuoQiuShuMagic"),
        NormalCardClass::Of<MoFaBiShouMagic>("magic.MoFaBiShouMagic"),
    };
}

}  // namespace duskvale
