#include "game/rules/items/BaseFood.h"

#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/run/GameData.h"

namespace duskvale {

std::string BaseFood::Pic() const {
    return isRoast ? FoodCfg().roastRes.value_or(cfg->res) : cfg->res;
}

std::string BaseFood::NameKey() const {
    return isRoast ? FoodCfg().roastNameKey.value_or(cfg->nameKey) : cfg->nameKey;
}

ColorTexts BaseFood::GetRemark_ZH_CN() const {
    if (isRoast && !FoodCfg().roastRemark.empty()) return {FoodCfg().roastRemark};
    return NormalCard::GetRemark_ZH_CN();
}

ColorTexts BaseFood::GetSkillRemark_ZH_CN() const {
    ColorTexts text = {"恢复", {GetFinalVal(), RemarkTextColor::Buff}, "点生命"};
    if (CanRoast() && GetRoastAdd() > 0) {
        text += {"\n烤熟效果:数值+", {GetRoastAdd(), RemarkTextColor::Buff}};
    }
    return text;
}

CountDown BaseFood::CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) {
    Show().PlaySound("food1");
    ChangeValue(user, {Self(), GetFinalVal(), user});
    return {};
}

CountDown BaseFood::Roast(const CardPtr& /*source*/) {
    if (!CanRoast()) return {};
    isRoast = true;
    const bool isInHand = row < 0;
    const ViewPtr view = isInHand ? Board().GetHandView(Self()) : Board().GetCardView(Self());
    if (!view) return {};
    Board().DoReplaceEffect(view, Self(), FireEdge);
    GameData::RoastFood(*cfg, isInHand);
    if (const int add = GetRoastAdd(); add > 0) {
        extraVal += add;
        Show().PlayNumber(add, NumberStyle::Hp, view);
        Show().RefreshValue(view, true);
    }
    return {};
}

void BaseFood::Members(engine::JsonMembers& json) {
    NormalCard::Members(json);
    json("roast", isRoast);
}

}  // namespace duskvale
