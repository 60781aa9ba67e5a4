#include "game/framework/base/EM.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleCrystalUtils.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/cards/generic/GenericCards.h"
#include "game/rules/items/ItemFamilies.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/tags/BaseTag.h"

namespace duskvale {
namespace {

// A crystal of its colour. The third one decides what the role gets for them.
class CrystalProp : public NormalCard {
  public:
    using NormalCard::NormalCard;

    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        const RolePtr role = AsRole(user);
        if (Run().IsChallenge() || !role) return {};
        Show().PlaySound("fire");
        Show().PlaySound("magic1", 1);
        if (!Board().GetRoleCardView(role) || !role->AddCrystal(IntAttr("colorType"))) return {};
        const bool isFull = static_cast<int>(role->Crystals().size()) >= RoleCard::MaxCrystals;
        CountDown formula;
        if (isFull) {
            formula = Show().Wait(0.5f).End([role, hold = Board().HoldMovie()]() mutable {
                const CountDown result = RoleCrystalUtils::CheckFormula(role);
                hold.Release();
                return result;
            });
        }
        if (!BaseMapData::isFastMode) EM::Send(CrystalAdded{role});
        return formula;
    }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {"按照一定的组合顺序能解锁一定惊喜道具"}; }
};

// The purifying pearl.
class JingHuaBaoZhuProp : public AddTagCard {
  public:
    using AddTagCard::AddTagCard;

    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        for (const TagPtr& tag : user->GetTags(CfgAttr<TagSelectorCfg>("tag"))) tag->Purify(true);
        return AddTagCard::CardEffect(cardView, user);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const ColorTexts given = AddTagCard::GetSkillRemark_ZH_CN();
        const auto* selector = CfgAttr<TagSelectorCfg>("tag");
        if (!selector) return given;
        ColorTexts text;
        if (selector->count > 0) {
            text += {"随机净化", {selector->count, RemarkTextColor::Buff}, "个"};
        } else {
            text.push_back("净化所有");
        }
        text.push_back(selector->remark);
        if (!given.empty()) text.push_back(",");
        return text += given;
    }
};

// The secret book, of which others know the use.
class MiJi : public NormalCard {
  public:
    using NormalCard::NormalCard;

    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& /*user*/) override { return {}; }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {}; }
};

}  // namespace

std::vector<NormalCardClass> CrystalProps() {
    return {
        NormalCardClass::Of<CrystalProp>("prop.CrystalProp"),
        NormalCardClass::Of<JingHuaBaoZhuProp>("prop.JingHuaBaoZhuProp"),
        NormalCardClass::Of<MiJi>("prop.MiJi"),
    };
}

}  // namespace duskvale
