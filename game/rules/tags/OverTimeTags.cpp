#include "game/rules/tags/OverTimeTags.h"

#include <array>

#include "game/data/ids/CardIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/tags/TagIds.h"
#include "game/rules/tags/TagTexts.h"

namespace duskvale {
namespace {

// Now and then a role remarks on what it suffers. Whether and what is drawn by the run, so that replays agree.
template <std::size_t Count>
void MaybeTalk(const RolePtr& role, const std::array<const char*, Count>& lines) {
    if (!role) return;
    const ViewPtr view = Board().GetCardView(role);
    if (!view) return;
    TinyMT32Random& random = RunCards().Random;
    if (random.Next(2) != 1) return;
    const int line = random.Next(static_cast<int>(Count));
    Show().CardTalk(view, lines[static_cast<std::size_t>(line)]);
}

bool HoldsWeapon(const RolePtr& role, int cardId) {
    return role && role->NowWeapon && role->NowWeapon->Id() == cardId;
}

bool IsOfGroup(const CardPtr& card, int group) {
    return card->IsMonster() && card->SubType() == group;
}

ColorTexts HurtRemark(const char* hurt, const StackableTag& tag) {
    return {hurt, TextOrX(tag.GetVal(), RemarkTextColor::Nerf),
            ",持续:", TextOrX(tag.GetTurnCount(), RemarkTextColor::Special)};
}

}  // namespace

// ---- Burning ------------------------------------------------------------------------------------------------------

void BurningTag::ShowFire() const {
    const ViewPtr view = OwnerView();
    if (!view) return;
    Show().PlaySound("fire");
    Show().PlayParticle("particleCampfire", view);
}

void BurningTag::Complain() const {
    static constexpr std::array talk = {"烫～烫～烫～", "谁帮我打119", "我要糊了", "我快烧焦了", "我需要水"};
    MaybeTalk(OwnerRole(), talk);
}

CountDown BurningTag::OnAdd() {
    const CardPtr owner = Owner();
    if (HoldsWeapon(OwnerRole(), CardIds::ShuiQiu)) {
        RemoveSelf();
        Show().PlayStamp(Stamp::Immune, OwnerView());
    } else if (IsOfGroup(owner, MonsterManager::HuoYanGroup)) {
        RemoveSelf();
    } else if (owner->HasTag(TagIds::DongShang)) {
        owner->RemoveTag(TagIds::DongShang);
    } else {
        ShowFire();
        Complain();
    }
    return {};
}

CountDown BurningTag::OnTurnOver() {
    const int value = GetVal();
    if (value <= 0) {
        TurnAdd(-1);
        return {};
    }
    const ValChangeResult result = ChangeCard(Owner(), -value, ChangeType::Magic, NatureType::Fire);
    ShowFire();
    Complain();
    TurnAdd(-1);
    return result.cd;
}

CountDown BurningTag::OnAppend(int /*turnCount*/, int /*val*/) {
    Show().PlaySound("flash9");
    return {};
}

ColorTexts BurningTag::GetRemark_ZH_CN() const {
    ColorTexts remark = HurtRemark("伤害:", *this);
    remark.push_back(",食物效果减半");
    return remark;
}

// ---- Frostbite ----------------------------------------------------------------------------------------------------

CountDown FreezingTag::OnAdd() {
    const CardPtr owner = Owner();
    if (owner->HasTag(TagIds::RanShao)) {
        owner->RemoveTag(TagIds::RanShao);
        return {};
    }
    if (IsOfGroup(owner, MonsterManager::LanYanGroup)) {
        RemoveSelf();
        return {};
    }
    if (HoldsWeapon(OwnerRole(), CardIds::HuoBa)) {
        RemoveSelf();
        Show().PlayStamp(Stamp::Immune, OwnerView());
        return {};
    }
    if (const ViewPtr view = OwnerView()) {
        if (owner->IsRole()) Show().SetFreezeEffect(view);
        Show().PlaySound("freeze");
        static constexpr std::array callMessage = {"tag.freeze.msg1", "tag.freeze.msg2", "tag.freeze.msg3"};
        MaybeTalk(OwnerRole(), callMessage);
    }
    return {};
}

CountDown FreezingTag::OnTurnOver() {
    const int value = GetVal();
    if (value <= 0) {
        TurnAdd(-1);
        return {};
    }
    const ValChangeResult result = ChangeCard(Owner(), -value, ChangeType::Magic, NatureType::Ice);
    if (OwnerView()) Show().PlaySound("freeze");
    TurnAdd(-1);
    return result.cd;
}

CountDown FreezingTag::OnAppend(int /*turnCount*/, int /*val*/) {
    Show().PlaySound("flash9");
    return {};
}

ColorTexts FreezingTag::GetRemark_ZH_CN() const {
    ColorTexts remark = HurtRemark("伤害:", *this);
    remark.push_back(",获得护甲值上限为1点");
    return remark;
}

// ---- Bleeding -----------------------------------------------------------------------------------------------------

CountDown BleedingDotTag::OnTurnOver() {
    const int value = GetVal();
    if (value <= 0) return {};
    ChangeCard(Owner(), -value, ChangeType::Magic);
    Show().PlayEffect(CardEffectName::Bleed, OwnerView(), 1.5f);
    Show().PlaySound("blood");
    TurnAdd(-1);
    return {};
}

CountDown BleedingDotTag::OnAppend(int /*turnCount*/, int /*val*/) {
    Show().PlaySound("flash9");
    return {};
}

ColorTexts BleedingDotTag::GetRemark_ZH_CN() const {
    return HurtRemark("穿刺伤害:", *this);
}

// ---- Poison -------------------------------------------------------------------------------------------------------

CountDown PoisonDotTag::OnAdd() {
    if (const ViewPtr view = OwnerView()) {
        Show().PlaySound("poison");
        Show().PlayEffect(CardEffectName::Poison, view, 2);
    }
    return {};
}

CountDown PoisonDotTag::OnTurnOver() {
    if (const int value = GetVal(); value > 0) {
        ChangeCard(Owner(), -value, ChangeType::Magic);
        if (const ViewPtr view = OwnerView()) {
            Show().PlaySound("mace2");
            Show().PlayEffect(CardEffectName::PoisonHurt, view, 2);
        }
    }
    TurnAdd(-1);
    return {};
}

CountDown PoisonDotTag::OnAppend(int /*turnCount*/, int /*val*/) {
    return OnAdd();
}

ColorTexts PoisonDotTag::GetRemark_ZH_CN() const {
    return HurtRemark("伤害:", *this);
}

// ---- Healing and light --------------------------------------------------------------------------------------------

CountDown ResumeHotTag::OnTurnOver() {
    ChangeCard(Owner(), GetVal(), ChangeType::Magic);
    TurnAdd(-1);
    return {};
}

ColorTexts ResumeHotTag::GetRemark_ZH_CN() const {
    return {"恢复:", TextOrX(GetVal(), RemarkTextColor::Buff), ",持续",
            TextOrX(GetTurnCount(), RemarkTextColor::Special)};
}

CountDown LightingTag::OnAppend(int /*turnCount*/, int /*val*/) {
    Show().PlaySound("hp1");
    return {};
}

ColorTexts LightingTag::GetRemark_ZH_CN() const {
    return {"照亮黑（当前亮度",
            TextOrX(GetVal(), RemarkTextColor::Buff),
            "），武器对黑暗生物伤害+",
            TextOrX(GetVal(), RemarkTextColor::Buff),
            ",持续:",
            TextOrX(GetTurnCount(), RemarkTextColor::Special)};
}

}  // namespace duskvale
