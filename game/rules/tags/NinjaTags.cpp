#include "game/rules/tags/NinjaTags.h"

#include <algorithm>

#include "game/data/ids/CardIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/tags/TagTexts.h"

namespace duskvale {

CountDown Ninja1Tag::Append(int tagTurnCount, const std::vector<int>& /*initParam*/) {
    turnCount = tagTurnCount;
    return {};
}

CountDown Ninja1Tag::OnTurnOver() {
    BaseMapData& map = Run();
    const RolePtr role = map.PlayerBehind(OwnerRole());
    const int handCards = role ? static_cast<int>(role->handCards.size()) : 0;
    if (handCards == 0) return BaseTag::OnTurnOver();
    const std::vector<MonsterPtr> targets = RandomTools::Sampling(map.GetMonsters(), handCards, &map.Random);
    if (targets.empty()) return BaseTag::OnTurnOver();

    const ValChangeInfo change(nullptr, -hurt, Owner(), ChangeType::Physical, NatureType::None, ChangeWay::Distance);
    Show().PlaySound("boomerang");
    Volley volley;
    for (const MonsterPtr& target : targets) {
        const CountDown flight = Show().PlayMissile(Missile::Boomerang, OwnerView(), Board().GetCardView(target));
        volley.Add(flight, [change, target] {
            const ValChangeResult result = ChangeValue(target, change);
            if (result.changeVal != 0) Show().PlaySound("hurt2");
            return result.cd;
        });
    }
    const CountDown struck = volley.End();
    BaseTag::OnTurnOver();
    return struck;
}

ColorTexts Ninja1Tag::GetRemark_ZH_CN() const {
    return {"每有1张",
            {"手牌", RemarkTextColor::Special},
            "就对1个随机生物造成1点伤害，",
            "持续:",
            NumberOrX(turnCount, RemarkTextColor::Buff)};
}

float ChanceTag::GetRateVal() const {
    return std::clamp(static_cast<float>(rate) / 100, 0.0f, 1.0f);
}

CountDown Ninja2Tag::Append(int /*tagTurnCount*/, const std::vector<int>& initParam) {
    Init(initParam);
    return {};
}

ColorTexts Ninja2Tag::GetRemark_ZH_CN() const {
    const std::string chance = rate <= 0 ? "x" : std::to_string(rate);
    return {"使用",
            {"飞镖", RemarkTextColor::Special},
            "手牌有" + chance + "%几率回收，",
            "持续:",
            NumberOrX(turnCount, RemarkTextColor::Buff)};
}

CountDown Ninja3Tag::Append(int tagTurnCount, const std::vector<int>& initParam) {
    turnCount = tagTurnCount;
    Init(initParam);
    return {};
}

CountDown Ninja3Tag::OnTurnOver() {
    const RolePtr role = OwnerRole();
    if (!role) return {};
    const float draw = Run().Random.NextFloat();
    if (draw <= GetRateVal()) {
        if (const NormalCardPtr dart = CardFactory::CreateCard(CardIds::FeiBiao)) {
            Board().AddHandCard(role, dart, OwnerView());
        }
    }
    return BaseTag::OnTurnOver();
}

ColorTexts Ninja3Tag::GetRemark_ZH_CN() const {
    const std::string chance = rate <= 0 ? "x" : std::to_string(rate);
    return {"每回合有" + chance + "%几率获得一张",
            {"飞镖", RemarkTextColor::Special},
            "，持续:",
            NumberOrX(turnCount, RemarkTextColor::Buff)};
}

}  // namespace duskvale
