#include "game/rules/tags/BaseTag.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Json.h"
#include "game/data/LangTools.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/tags/TagFactory.h"

namespace duskvale {

RolePtr BaseTag::OwnerRole() const {
    const CardPtr card = Owner();
    return card && card->IsRole() ? std::static_pointer_cast<RoleCard>(card) : nullptr;
}

ViewPtr BaseTag::OwnerView() const {
    const CardPtr card = Owner();
    return card ? Board().GetCardView(card) : nullptr;
}

std::string BaseTag::GetName() const {
    return LangTools::GetLocalString(NameKey());
}

CountDown BaseTag::OnTurnOver() {
    return turnCount == -1 ? CountDown() : TurnAdd(-1);
}

CountDown BaseTag::TurnAdd(int val) {
    turnCount += val;
    if (turnCount <= 0) RemoveSelf();
    return {};
}

void BaseTag::Purify(bool /*all*/) {
    if (CanPurify()) PurifyWithEffect();
}

void BaseTag::PurifyWithEffect() {
    Show().PlayParticle("particlePurify", OwnerView());
    PurifyWithSound();
}

void BaseTag::PurifyWithSound() {
    Show().PlaySound("purify");
    RemoveSelf();
}

void BaseTag::RemoveSelf() {
    if (const CardPtr card = Owner()) card->RemoveTag(TagId());
}

int BaseTag::PercentOfBase(int percent) const {
    const CardPtr card = Owner();
    const int base = card ? card->GetBaseVal() : 0;
    return std::max(1, static_cast<int>(std::round(base * percent / 100.0)));
}

ValChangeResult BaseTag::ChangeCard(const CardPtr& card, int val, ChangeType type, NatureType nature,
                                    ChangeWay way) const {
    const ValChangeInfo change(nullptr, val, Owner(), type, nature, way);
    return ChangeValue(card, change);
}

void BaseTag::Members(engine::JsonMembers& json) {
    json.WriteOnly("tId", TagId());
    json("_i", index);
    OwnMembers(json);
    json("tr", turnCount);
    if (json.IsReading() || !tagParas.empty()) json("tp", tagParas);
}

TagPtr BaseTag::FromJson(const engine::Json& in) {
    if (!in.is_object() || !in.contains("tId")) return nullptr;
    TagPtr tag = TagFactory::CreateBlank(engine::FromJson<std::string>(in["tId"]), -1);
    if (tag) engine::FromJson(in, *tag);
    return tag;
}

}  // namespace duskvale
