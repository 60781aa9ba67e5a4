#include "game/rules/tags/DeathTags.h"

#include "game/rules/border/Picture.h"
#include "game/rules/cards/BaseData.h"
#include "game/rules/tags/TagIds.h"
#include "game/rules/tags/TagTexts.h"

namespace duskvale {

void DeathTag::Init(const std::vector<int>& initParam) {
    if (!initParam.empty()) percent = initParam[0];
    if (initParam.size() > 1) turns = initParam[1];
}

CountDown DeathTag::Afflict(const ValChangeInfo& source, const std::string& tagId, int val) const {
    // A killer that is moving gets the tag at the end of its turn, and suffers from its next move on.
    return source.sourceOwner ? source.sourceOwner->AddTag(tagId, turns, false, {val}) : CountDown();
}

ColorTexts DeathTag::Remark(const char* affliction) const {
    return {"死亡时使直接攻击者",
            {affliction, RemarkTextColor::Special},
            "(伤害:",
            {PercentOfBase(percent), RemarkTextColor::Nerf},
            ",持续:",
            turns <= 0 ? ColorText("永久") : ColorText(turns),
            ")"};
}

CountDown BleedingTag::OnDie(const ValChangeInfo& source) {
    if (source.way == ChangeWay::Move && !Owner()->HasTag(TagIds::XuanYun)) {
        Afflict(source, TagIds::LiuXue, PercentOfBase(percent));
    }
    return {};
}

void BleedingTag::OwnMembers(engine::JsonMembers& json) {
    json("v", percent);
    json("dotT", turns);
}

CountDown BurnTag::OnDie(const ValChangeInfo& source) {
    if (source.way == ChangeWay::Move || source.way == ChangeWay::Near) {
        Afflict(source, TagIds::RanShao, PercentOfBase(percent));
    }
    return {};
}

void BurnTag::OwnMembers(engine::JsonMembers& json) {
    json("v", percent);
    json("dotT", turns);
}

CountDown FreezeTag::OnDie(const ValChangeInfo& source) {
    if (source.way == ChangeWay::Move) Afflict(source, TagIds::DongShang, PercentOfBase(percent));
    return {};
}

void FreezeTag::OwnMembers(engine::JsonMembers& json) {
    json("v", percent);
    json("dotT", turns);
}

CountDown PoisonTag::Append(int tagTurnCount, const std::vector<int>& /*initParam*/) {
    turnCount = tagTurnCount;
    return {};
}

CountDown PoisonTag::OnAdd() {
    if (const ViewPtr view = OwnerView()) {
        Show().PlaySound("poison");
        Show().PlayEffect(CardEffectName::Poison, view, 2);
    }
    return {};
}

CountDown PoisonTag::OnDie(const ValChangeInfo& source) {
    if (source.way != ChangeWay::Move || Owner()->HasTag(TagIds::XuanYun)) return {};
    return Afflict(source, TagIds::ZhongDu, PercentOfBase(percent));
}

void PoisonTag::OwnMembers(engine::JsonMembers& json) {
    json("v", percent);
    json("dt", turns);
}

CountDown CurseTag::Append(int tagTurnCount, const std::vector<int>& /*initParam*/) {
    turnCount = tagTurnCount;
    return {};
}

CountDown CurseTag::OnAdd() {
    if (const ViewPtr view = OwnerView()) {
        Show().PlaySound("magic7");
        Show().PlayEffect(CardEffectName::Curs, view, 2);
    }
    return {};
}

CountDown CurseTag::OnDie(const ValChangeInfo& source) {
    if (source.sourceOwner && source.sourceOwner->IsRole() && !Owner()->HasTag(TagIds::XuanYun)) {
        Afflict(source, TagIds::ZuZhou, percent);
    }
    return {};
}

ColorTexts CurseTag::GetRemark_ZH_CN() const {
    return {"死亡时", {"诅咒", RemarkTextColor::Special}, "玩家"};
}

void CurseTag::OwnMembers(engine::JsonMembers& json) {
    json("v", percent);
    json("dt", turns);
}

void CurseDotTag::Init(const std::vector<int>& initParam) {
    percent = initParam.empty() ? 5 : initParam[0];
}

int CurseDotTag::HurtVal() const {
    const CardPtr owner = Owner();
    return owner ? percent * owner->GetBaseVal() / 100 : 0;
}

void CurseDotTag::Strike() const {
    const CardPtr owner = Owner();
    if (!owner) return;
    if (const ViewPtr view = OwnerView()) {
        Show().PlayEffect(CardEffectName::CursHurt, view, 2);
        Show().PlaySound("magic7");
        Show().PlaySound("curse");
    }
    ChangeCard(owner, -HurtVal(), ChangeType::Magic);
}

CountDown CurseDotTag::TurnAdd(int val) {
    if (val >= 1) {
        turnCount += val;
        return {};
    }
    const CountDown token = BaseTag::TurnAdd(val);
    if (turnCount == 0) Strike();
    return token;
}

CountDown CurseDotTag::Append(int tagTurnCount, const std::vector<int>& initParam) {
    Strike();
    Show().PlaySound("flash9");
    turnCount = tagTurnCount;
    Init(initParam);
    return {};
}

ColorTexts CurseDotTag::GetRemark_ZH_CN() const {
    return {turnCount <= 0 ? ColorText("x") : ColorText(turnCount, RemarkTextColor::Special),
            "回合后造成生命上限",
            {percent <= 0 ? "x%" : std::to_string(percent) + "%", RemarkTextColor::Nerf},
            {"的伤害", RemarkTextColor::Nerf}};
}

void CurseDotTag::OwnMembers(engine::JsonMembers& json) {
    json("v", percent);
}

}  // namespace duskvale
