#include "game/rules/cards/roles/RoleKinds.h"

#include "game/data/config/CardTables.h"
#include "game/framework/base/EM.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardClasses.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {
const std::vector<RoleClass>& RoleClasses() {
    static const std::vector<RoleClass> classes = {
        RoleClass::Of<SimoneCard>("SimoneCard"), RoleClass::Of<UpandoCard>("UpandoCard"),
        RoleClass::Of<AngelaCard>("AngelaCard"), RoleClass::Of<DouglasCard>("DouglasCard"),
        RoleClass::Of<JohnCard>("JohnCard"),
    };
    return classes;
}

// Each skill compares its chance in its own way (below, or at most): replays depend on it.

void SimoneCard::NewGameStart() {
    RoleCard::NewGameStart();
    addRate = static_cast<float>(cfg->GetDoubleAttr("addPro", GetNowLv()));
}

ValChangeResult SimoneCard::Resume(const ValChangeInfo& change) {
    const ValChangeResult result = RoleCard::Resume(change);
    if (change.changeSource && change.changeSource->DataType() == CardType::Food) {
        const double draw = Run().Random.NextDouble();
        if (draw <= addRate) {
            const auto self = std::static_pointer_cast<RoleCard>(Self());
            CardUtils::AddMaxHp(1, Board().GetCardView(self), self);
        }
    }
    return result;
}

ColorTexts SimoneCard::GetSkillRemark_ZH_CN() const {
    return {"使用食物牌有几率增加", {"1", RemarkTextColor::Buff}, "点生命上限"};
}

void UpandoCard::NewGameStart() {
    RoleCard::NewGameStart();
    immuneRate = static_cast<float>(cfg->GetDoubleAttr("immunePro", GetNowLv()));
}

CountDown UpandoCard::AddTag(const std::string& tId, int turnCount, bool addNow, const std::vector<int>& initParam) {
    const TagVo* tag = CardTables::GetTag(tId);
    if (tag && tag->tagType == TagType::Nerf) {
        const float draw = Run().Random.NextFloat();
        if (draw <= immuneRate) {
            Show().PlayStamp(Stamp::Immune, Board().GetCardView(Self()));
            return {};
        }
    }
    return RoleCard::AddTag(tId, turnCount, addNow, initParam);
}

void AngelaCard::NewGameStart() {
    RoleCard::NewGameStart();
    if (const NormalCardPtr card = Run().cardGenerator->GetNextUserCard(userId)) {
        Run().AddToHand(std::static_pointer_cast<RoleCard>(Self()), card);
    }
    handCardsStepLeft = cfg->GetIntAttr("handCardStep", GetNowLv());
    handCardsRate = static_cast<float>(cfg->GetDoubleAttr("handCardPro", GetNowLv()));
}

CountDown AngelaCard::TurnOver() {
    if (--handCardsStepLeft <= 0) {
        const float draw = Run().Random.NextFloat();
        if (draw <= handCardsRate) {
            const auto self = std::static_pointer_cast<RoleCard>(Self());
            if (const NormalCardPtr card = Run().cardGenerator->GetNextUserCard(userId)) {
                Board().AddHandCard(self, card, Board().GetCardView(self));
            }
            handCardsStepLeft = cfg->GetIntAttr("handCardStep", GetNowLv());
        }
    }
    return RoleCard::TurnOver();
}

ColorTexts AngelaCard::GetRemark_ZH_CN() const {
    return {"记忆力比较差，经常忘记一些事，甚至连自己的名字都能忘记"};
}

ColorTexts AngelaCard::GetSkillRemark_ZH_CN() const {
    return {"每", cfg->GetIntAttr("handCardStep", GetNowLv()), "步有一定几率获得一张手牌"};
}

int DouglasCard::AddArmor(int amount, ArmorChangeSource source, const CardPtr& card) {
    if (amount > 0 && source == ArmorChangeSource::Equip) {
        const double draw = Run().Random.NextDouble();
        if (draw < cfg->GetDoubleAttr("pro", GetNowLv())) amount *= 2;
    }
    return RoleCard::AddArmor(amount, source, card);
}

ValChangeResult JohnCard::Hurt(const ValChangeInfo& change) {
    const CardPtr& attacker = change.sourceOwner;
    const bool isBlow = change.way == ChangeWay::Near && Run().chapterId > 0 && attacker && attacker->IsMonster() &&
                        !attacker->IsBoss();
    if (isBlow) {
        const double draw = Run().Random.NextDouble();
        if (cfg->GetDoubleAttr("pro", GetNowLv()) > draw) {
            EM::Send(RoleDodged{AsRole(Self()), change});
            return ValChangeResult::Dodge();
        }
    }
    return RoleCard::Hurt(change);
}

}  // namespace duskvale
