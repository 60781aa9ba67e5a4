#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/items/ItemFamilies.h"

namespace duskvale {
namespace {

// Its value becomes the armour of the role that uses it.
class BaseArmorCard : public NormalCard {
  public:
    using NormalCard::NormalCard;

    bool ValEnable() const override { return true; }
    int GetBaseVal() const override { return IntAttr("val"); }
    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        if (const RolePtr role = AsRole(user)) role->AddArmor(GetFinalVal(), ArmorChangeSource::Equip);
        return {};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {"护甲+", {GetFinalVal(), RemarkTextColor::Buff}}; }
};

class BuffArmorCard : public BaseArmorCard {
  public:
    using BaseArmorCard::BaseArmorCard;

    std::vector<InitTagVo> ExistTags() const override { return ListAttr<InitTagVo>("tags"); }
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        BaseArmorCard::CardEffect(cardView, user);
        GiveTags(user, ListAttr<InitTagVo>("tags"));
        return {};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = BaseArmorCard::GetSkillRemark_ZH_CN();
        const auto& tags = ListAttr<InitTagVo>("tags");
        if (tags.empty()) return text;
        text.push_back("，并获得");
        return text += TagNames(tags, RemarkTextColor::Special, "和");
    }
};

// Also changes the values of other cards on the board.
class ChangeValArmorCard : public BaseArmorCard {
  public:
    using BaseArmorCard::BaseArmorCard;

    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        BaseArmorCard::CardEffect(cardView, user);
        const auto& changes = ListAttr<ChangeTypeValCfg>("changeCfg");
        if (changes.empty()) return {};
        const CountDown token = ApplyChanges(Self(), user, changes, ListAttr<PlayParticlesCfg>("particles"));
        PlaySounds(ListAttr<SoundPlayCfgVo>("effSound"));
        return token;
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = BaseArmorCard::GetSkillRemark_ZH_CN();
        const auto& changes = ListAttr<ChangeTypeValCfg>("changeCfg");
        if (changes.empty()) return text;
        text.push_back(",对场上所有");
        return text += DescribeChanges(changes);
    }
};

}  // namespace

std::vector<NormalCardClass> ArmorCards() {
    return {
        NormalCardClass::Of<BaseArmorCard>("BaseArmorCard"),
        NormalCardClass::Of<BuffArmorCard>("equip.BuffArmorCard"),
        NormalCardClass::Of<ChangeValArmorCard>("equip.ChangeValArmorCard"),
    };
}

}  // namespace duskvale
