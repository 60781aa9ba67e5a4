#include "game/rules/items/BaseWeapon.h"

#include <algorithm>

#include "game/framework/base/EM.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardReferences.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/tags/BaseTag.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {

void BaseWeapon::Members(engine::JsonMembers& json) {
    NormalCard::Members(json);
    // A role that is written whole holds its weapon, and takes it again with LoadSuc.
    if (CardReferences::Now()) json.Property("owner", Owner(), [this](const RolePtr& role) { SetOwner(role); });
}

WeaponPtr BaseWeapon::FromJson(const engine::Json& in) {
    return std::dynamic_pointer_cast<BaseWeapon>(BaseData::FromJson(in));
}

CountDown BaseWeapon::CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) {
    if (!user || !user->IsRole()) return {};
    const auto equipped = std::static_pointer_cast<BaseWeapon>(DeepCopy(false));
    equipped->tags.Clear();
    std::static_pointer_cast<RoleCard>(user)->SetWeapon(equipped);
    return {};
}

void BaseWeapon::SetAttackDir(MoveDir dir) {
    targets = ResetTarget(dir);
}

ViewPtr BaseWeapon::GetTargetView(MoveDir dir) const {
    const RolePtr role = Owner();
    if (!role) return nullptr;
    const CardPtr card = Run().GetBaseData(CardUtils::MoveToNext(role->Pos(), dir));
    return card && (card->IsMonster() || card->IsRole()) ? Board().GetCardView(card) : nullptr;
}

std::vector<ViewPtr> BaseWeapon::ResetTarget(MoveDir dir) {
    const ViewPtr front = GetTargetView(dir);
    return front ? std::vector{front} : std::vector<ViewPtr>();
}

ValChangeInfo BaseWeapon::Hit(int hurtVal, NatureType nature) const {
    return {Self(), -hurtVal, Owner(), ChangeType::Physical, nature, ChangeWay::Near};
}

CountDown BaseWeapon::Attack() {
    // The weapon may break, and be dropped by its owner, on the way.
    const auto self = std::static_pointer_cast<BaseWeapon>(Self());
    const RolePtr role = Owner();
    if (targets.empty() || !role) return {};
    Run().AddHistory();
    const std::vector<ViewPtr> struck = targets;
    std::vector<MonsterPtr> monsters;
    for (const ViewPtr& view : struck) {
        if (view->c->IsMonster()) monsters.push_back(std::static_pointer_cast<BaseMonster>(view->c));
    }
    const int hit = std::min(struck.front()->c->GetFinalVal(), GetFinalVal());
    extraVal -= hit;
    // Taken before the strike, after which others may lie in their places.
    const std::vector<CardPtr> cards = CardsOf(struck);
    // Before the strike, too: its victims fall at once or when its picture ends, and runes draw for either.
    EM::Send(PlayerAttackData{self, hit, monsters});
    const CountDown strike =
        AttackTarget(struck, hit).End([self, cards] { return self->SpecialMonsterExtraHurts(cards); });
    CountDown broken;
    if (GetFinalVal() <= 0) {
        role->SetWeapon(nullptr);
        broken = OnBroken();
    } else {
        EM::Send(WeaponValueChanged{role});
    }
    return CountDown::Start({broken, strike});
}

// Light in the hand of the one who strikes hurts dark creatures besides.
CountDown BaseWeapon::SpecialMonsterExtraHurts(const std::vector<CardPtr>& struck) {
    const RolePtr role = Owner();
    const TagPtr light = role ? role->GetTag(TagIds::FaGuang) : nullptr;
    if (!light) return {};
    const ValChangeInfo change(Self(), -light->GetVal(), role, ChangeType::Soul, NatureType::None, ChangeWay::Space);
    std::vector<CountDown> tokens;
    Volley::AtOnce([&] {
        for (const CardPtr& card : struck) {
            if (!card || card->SubType() != MonsterManager::DarkGroup) continue;
            tokens.push_back(ChangeValue(card, change).cd);
        }
    });
    return CountDown::Start(tokens);
}

}  // namespace duskvale
