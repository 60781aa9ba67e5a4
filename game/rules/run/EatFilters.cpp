#include "game/rules/run/EatFilters.h"

#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/Board.h"
#include "game/rules/run/Finds.h"
#include "game/rules/run/FuwenManager.h"
#include "game/rules/tags/BoardTags.h"
#include "game/rules/tags/NinjaTags.h"
#include "game/rules/tags/ShieldTags.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

template <class Filter>
const std::shared_ptr<Filter>& Only() {
    static const auto filter = std::make_shared<Filter>();
    return filter;
}

// Hurts the role that has stepped onto the card, and sends it back.
void ThrowBack(const CardPtr& trigger, const CardPtr& target, ChangeWay way, const CardPtr& shownOn) {
    const ValChangeInfo hurt(target, -GiantTag::backHurt, target, ChangeType::Physical, NatureType::None, way);
    const ValChangeResult result = trigger->ValChange(hurt);
    if (!shownOn->isDead) CardUtils::PlayValChangeText(Board().GetCardView(shownOn), hurt, result);
    Board().CardBack(std::static_pointer_cast<RoleCard>(trigger), target);
}

}  // namespace

void JuWuTagFilter::AddFilter() {
    GameLogic::cardEatFilters.AddRegular(Only<JuWuTagFilter>());
}

bool JuWuTagFilter::DoFilter(const CardPtr& triggerCard, const CardPtr& targetCard) {
    if (targetCard->isDead || !targetCard->HasTag(TagIds::JuWu)) return true;
    ThrowBack(triggerCard, targetCard, ChangeWay::Space, triggerCard);
    return false;
}

void ShouPaiTagFilter::AddFilter() {
    GameLogic::cardEatFilters.AddTemporary(Only<ShouPaiTagFilter>());
}

bool ShouPaiTagFilter::IsValid() const {
    const auto isGiant = [](const BaseData& card) { return !card.isDead && card.HasTag(TagIds::JuWu); };
    return BaseMapData::Instance && !BaseMapData::Instance->GetBaseData(isGiant).empty();
}

bool ShouPaiTagFilter::DoFilter(const CardPtr& triggerCard, const CardPtr& targetCard) {
    if (targetCard->isDead || targetCard->HasTag(TagIds::JuWu)) return true;
    ThrowBack(triggerCard, targetCard, ChangeWay::Near, targetCard);
    return false;
}

void EatCardFuWenFilter::AddFilter() {
    GameLogic::cardEatFilters.AddRegular(Only<EatCardFuWenFilter>());
}

bool EatCardFuWenFilter::DoFilter(const CardPtr& triggerCard, const CardPtr& targetCard) {
    const auto role = std::dynamic_pointer_cast<RoleCard>(triggerCard);
    return !role || !FuwenManager::PlayerEatCard(role, targetCard);
}

void ArmorTagFilter::AddFilter() {
    GameLogic::cardEatFilters.AddRegular(Only<ArmorTagFilter>());
}

bool ArmorTagFilter::DoFilter(const CardPtr& triggerCard, const CardPtr& targetCard) {
    const auto role = std::dynamic_pointer_cast<RoleCard>(triggerCard);
    if (!role) return true;
    if (targetCard->HasTag(TagIds::HuiShang)) {
        constexpr int heavyLoss = 40;
        const int change = role->AddArmor(-role->armor, ArmorChangeSource::Tag, targetCard);
        if (-change >= heavyLoss) Finds::Now().Achievement(AchieveIds::Lost40ArmorAtOnce);
    } else if (const auto tag = targetCard->GetTag<PoJiaTag>(TagIds::PoJia)) {
        role->AddArmor(-tag->ArmorSub(), ArmorChangeSource::Tag, targetCard);
    }
    return true;
}

void Ninja2Filter::AddFilter() {
    GameLogic::cardEffectFilters.AddRegular(Only<Ninja2Filter>());
}

bool Ninja2Filter::DoFilter(const NormalCardPtr& card, const CardPtr& /*view*/, const CardPtr& user) {
    const auto tag = user->GetTag<Ninja2Tag>(TagIds::Ninja2);
    if (!tag || card->Id() != CardIds::FeiBiao) return true;
    const float draw = BaseMapData::Instance->Random.NextFloat();
    const auto role = std::dynamic_pointer_cast<RoleCard>(user);
    if (role && draw <= tag->GetRateVal()) {
        const auto dart = std::static_pointer_cast<NormalCard>(card->DeepCopy(false));
        Board().AddHandCard(role, dart, Board().GetCardView(user));
    }
    return true;
}

}  // namespace duskvale
