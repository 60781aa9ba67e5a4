#include "game/rules/tags/ShieldTags.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/base/Log.h"
#include "game/framework/base/EM.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/tags/TagTexts.h"

namespace duskvale {

CountDown ShieldTag::OnAdd() {
    Register();
    return {};
}

void ShieldTag::Register() {
    if (const RolePtr role = OwnerRole()) role->AddScapegoat(std::shared_ptr<IShield>(shared_from_this(), this));
}

// ---- Doll ---------------------------------------------------------------------------------------------------------

void DollTag::SetLeft(int left) {
    const int change = left - _left;
    _left = left;
    const CardPtr owner = Owner();
    if (!owner) return;
    Show().PlayNumber(change, NumberStyle::Doll, OwnerView());
    EM::Send(RoleDollChangeData{owner, change});
}

void DollTag::Init(const std::vector<int>& initParam) {
    if (!initParam.empty()) Max = _left = initParam[0];
}

CountDown DollTag::OnAdd() {
    if (!OwnerRole()) return {};
    // Shows the doll on the role's panels.
    SetLeft(_left);
    Register();
    return {};
}

CountDown DollTag::Append(int tagTurnCount, const std::vector<int>& initParam) {
    turnCount = std::max(turnCount, tagTurnCount);
    if (!initParam.empty()) {
        Max = initParam[0];
        SetLeft(initParam[0]);
        // An empty doll had left the role's shields.
        Register();
    }
    return {};
}

CountDown DollTag::TurnAdd(int val) {
    if (turnCount == -1) return {};
    turnCount += val;
    if (turnCount <= 0) {
        SetLeft(0);
        RemoveSelf();
    }
    return {};
}

ValChangeInfo DollTag::Hurt(const ValChangeInfo& change, bool isMock) {
    if (change.val > 0) return change;
    ValChangeInfo left = change;
    left.val = std::min(0, change.val + _left);
    if (!isMock) SetLeft(std::max(0, _left + change.val));
    return left;
}

ColorTexts DollTag::GetRemark_ZH_CN() const {
    return {"替你承受", _left <= 0 ? ColorText("x") : ColorText(_left, RemarkTextColor::Buff), "点伤害,持续：",
            turnCount <= 0 ? ColorText("x") : ColorText(turnCount, RemarkTextColor::Special)};
}

void DollTag::Members(engine::JsonMembers& json) {
    json("l", _left);
    json("m", Max);
    ShieldTag::Members(json);
}

// ---- Damage reduction ---------------------------------------------------------------------------------------------

void JianShangTag::Init(const std::vector<int>& initParam) {
    reduction = initParam.empty() ? 1 : initParam[0];
}

CountDown JianShangTag::Append(int tagTurnCount, const std::vector<int>& initParam) {
    turnCount = tagTurnCount;
    reduction = std::max(reduction, initParam.empty() ? 1 : initParam[0]);
    return {};
}

ValChangeInfo JianShangTag::Hurt(const ValChangeInfo& change, bool /*isMock*/) {
    ValChangeInfo left = change;
    if (change.val <= 0) left.val = std::min(0, change.val + reduction);
    return left;
}

ColorTexts JianShangTag::GetRemark_ZH_CN() const {
    auto number = [](int value) {
        return NumberOrX(value, value <= 0 ? RemarkTextColor::Nerf : RemarkTextColor::Buff);
    };
    return {"受到伤害降低", number(reduction), "点,持续：",
            turnCount <= 0 ? number(turnCount) : ColorText(turnCount, RemarkTextColor::Special)};
}

void JianShangTag::OwnMembers(engine::JsonMembers& json) {
    json("val", reduction);
}

// ---- Reflection ---------------------------------------------------------------------------------------------------

void ReflectTag::Init(const std::vector<int>& initParam) {
    tagParas = initParam.empty() ? std::vector{25} : initParam;
}

CountDown ReflectTag::Append(int tagTurnCount, const std::vector<int>& initParam) {
    turnCount = tagTurnCount;
    Init(initParam);
    return {};
}

CountDown ReflectTag::TurnAdd(int val) {
    if (turnCount != -1 && (turnCount += val) <= 0) RemoveSelf();
    return {};
}

ValChangeInfo ReflectTag::Hurt(const ValChangeInfo& change, bool isMock) {
    if (change.val > 0 || change.way != ChangeWay::Distance) return change;
    const int percent = tagParas.empty() ? 0 : std::clamp(tagParas[0], 0, 100);
    const float share = static_cast<float>(percent) / 100 * static_cast<float>(-change.val);
    const int reflected = std::max(1, static_cast<int>(std::ceil(share)));
    ValChangeInfo left = change;
    left.val += reflected;
    if (!isMock && change.sourceOwner && !change.sourceOwner->isDead) SendBack(change, reflected);
    return left;
}

void ReflectTag::SendBack(const ValChangeInfo& change, int reflected) const {
    const CardPtr target = change.sourceOwner;
    const ViewPtr targetView = Board().GetCardView(target);
    if (!targetView) {
        engine::Log::Error("反弹卡牌不存在");
        return;
    }
    const ViewPtr view = OwnerView();
    Show().PlaySound("immune");
    Show().PlayParticle("particleImmune", view);
    const ValChangeInfo back(change.changeSource, -reflected, Owner(), change.type, NatureType::None, ChangeWay::Space);
    const CountDown flight = Show().PlayTail("particleReflectTail", view, targetView, 0.5f);
    Volley::One(flight, [target, targetView, back] {
        Show().PlayParticle("particleReflectExplosion", targetView);
        const ValChangeResult result = target->ValChange(back);
        CardUtils::PlayValChangeText(targetView, back, result);
    });
}

ColorTexts ReflectTag::GetRemark_ZH_CN() const {
    return {"反弹远程伤害:",
            TextOrX(tagParas.empty() ? 0 : tagParas[0], RemarkTextColor::Buff),
            "%(至少1点)",
            " 持续:",
            TextOrX(turnCount, RemarkTextColor::Buff),
            "回合"};
}

// ---- Dark shield --------------------------------------------------------------------------------------------------

void DarkShieldTag::Init(const std::vector<int>& initParam) {
    tagParas = initParam.empty() ? std::vector{1} : initParam;
}

CountDown DarkShieldTag::Append(int tagTurnCount, const std::vector<int>& initParam) {
    turnCount = tagTurnCount;
    Init(initParam);
    Show().PlaySound("magicShield");
    return {};
}

CountDown DarkShieldTag::OnAdd() {
    Show().PlaySound("magicShield");
    return {};
}

bool DarkShieldTag::CheckEnemy(const BaseData& target) const {
    const CardPtr owner = Owner();
    if (!owner || owner.get() == &target || !(target.IsRole() || target.IsMonster())) return false;
    if (owner->IsRole()) return true;
    if (!owner->IsMonster()) return false;
    return target.IsRole() || owner->SubType() == 0 || owner->SubType() != target.SubType();
}

CountDown DarkShieldTag::OnTurnOver() {
    const CardPtr owner = Owner();
    const std::vector<CardPtr> enemies = RunCards().GetBaseData([&](const BaseData& card) {
        return std::abs(card.row - owner->row) + std::abs(card.col - owner->col) == 1 && !card.isDead &&
               CheckEnemy(card);
    });
    if (!enemies.empty()) Show().PlaySound("hurt1");
    Volley::AtOnce([&] {
        for (const CardPtr& enemy : enemies) {
            ChangeCard(enemy, -ShowVal(), ChangeType::Magic, NatureType::Dark);
            Show().PlayParticle("particleShieldHurt", Board().GetCardView(enemy));
        }
    });
    return BaseTag::OnTurnOver();
}

ColorTexts DarkShieldTag::GetRemark_ZH_CN() const {
    return {"每回合对周围敌方造成伤害:", NumberOrX(ShowVal(), RemarkTextColor::Buff),
            "持续:", NumberOrX(turnCount, RemarkTextColor::Buff)};
}

// ---- Armour -------------------------------------------------------------------------------------------------------

void PoJiaTag::Init(const std::vector<int>& initParam) {
    rate = !initParam.empty() && initParam[0] > 0 ? initParam[0] : 50;
}

CountDown PoJiaTag::OnAdd() {
    _armorSub = PercentOfBase(rate);
    return {};
}

CountDown PoJiaTag::Append(int tagTurnCount, const std::vector<int>& initParam) {
    turnCount = tagTurnCount;
    Init(initParam);
    return OnAdd();
}

ColorTexts PoJiaTag::GetRemark_ZH_CN() const {
    return {"额外对护甲造成", {PercentOfBase(rate), RemarkTextColor::Nerf}, "的伤害"};
}

void PoJiaTag::OwnMembers(engine::JsonMembers& json) {
    json("v", rate);
}

CountDown HuiShangTag::Append(int tagTurnCount, const std::vector<int>& /*initParam*/) {
    turnCount = tagTurnCount;
    return {};
}

CountDown ChuanTouTag::Append(int tagTurnCount, const std::vector<int>& /*initParam*/) {
    turnCount = tagTurnCount;
    return {};
}

}  // namespace duskvale
