/*
 * Filters that act when a card steps onto another or when a card takes effect; AddFilter registers
 * them with GameLogic. DoFilter returns true to let things go on and false when the filter has
 * dealt with the step itself. The giant and hand-card filters do their own work and then refuse,
 * the rune filter leaves the decision to FuwenManager, and the armour and dart filters add a side
 * effect and return true. They hold no state of their own; what they change is the run, the board
 * and the cards passed in.
 */
#include "game/rules/run/EatFilters.h"

#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/FuwenManager.h"
#include "game/rules/run/RunLog.h"
#include "game/rules/tags/BoardTags.h"
#include "game/rules/tags/NinjaTags.h"
#include "game/rules/tags/ShieldTags.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

// One instance for each filter type, made on first use, so that repeated AddFilter calls pass the
// same pointer. Sharing it works because the filters have no fields.
template <class Filter>
const std::shared_ptr<Filter>& Only() {
    static const auto filter = std::make_shared<Filter>();
    return filter;
}

}  // namespace

void JuWuTagFilter::AddFilter() {
    GameLogic::cardEatFilters.AddRegular(Only<JuWuTagFilter>());
}

bool JuWuTagFilter::DoFilter(const CardPtr& triggerCard, const CardPtr& targetCard) {
    RunLog("JuWuTagFilter ");
    if (targetCard->isDead || !targetCard->HasTag(TagIds::JuWu)) return true;
    if (runLogEnabled) RunLog("JuWuTagFilter ", triggerCard->GetName(), " ", targetCard->GetName());
    const ValChangeInfo hurt(targetCard, -GiantTag::backHurt, targetCard, ChangeType::Physical, NatureType::None,
                             ChangeWay::Space);
    const ValChangeResult result = triggerCard->ValChange(hurt);
    // The blow may have killed the stepping card, and then no number rises from it.
    if (!triggerCard->isDead) CardUtils::PlayValChangeText(Board().GetCardView(triggerCard), hurt, result);
    Board().CardBack(std::static_pointer_cast<RoleCard>(triggerCard), targetCard);
    return false;
}

void ShouPaiTagFilter::AddFilter() {
    GameLogic::cardEatFilters.AddRegular(Only<ShouPaiTagFilter>());
}

bool ShouPaiTagFilter::DoFilter(const CardPtr& triggerCard, const CardPtr& targetCard) {
    const auto role = std::dynamic_pointer_cast<RoleCard>(triggerCard);
    const auto card = std::dynamic_pointer_cast<NormalCard>(targetCard);
    if (!role || !card || card->isDead || !card->CanInHand() || !card->HasTag(TagIds::ShouPai)) return true;
    // A full hand would burn the card, so it acts at once.
    if (!Run().HasRoomInHand(*role)) return true;
    // Looked up while the card still stands on the board, since its position may no longer hold
    // after RemoveCard.
    const ViewPtr place = Board().GetCellView(card->Pos());
    // The same object goes to the hand, not a copy, so it has to leave the board first.
    Run().RemoveCard(card);
    Board().AddHandCard(role, card, place);
    return false;
}

void EatCardFuWenFilter::AddFilter() {
    GameLogic::cardEatFilters.AddRegular(Only<EatCardFuWenFilter>());
}

bool EatCardFuWenFilter::DoFilter(const CardPtr& triggerCard, const CardPtr& targetCard) {
    const auto role = std::dynamic_pointer_cast<RoleCard>(triggerCard);
    // True from PlayerEatCard means that a rune has acted; it is turned into false here to stop
    // the step. A trigger card that is no role passes.
    return !role || !FuwenManager::PlayerEatCard(role, targetCard);
}

void ArmorTagFilter::AddFilter() {
    GameLogic::cardEatFilters.AddRegular(Only<ArmorTagFilter>());
}

bool ArmorTagFilter::DoFilter(const CardPtr& triggerCard, const CardPtr& targetCard) {
    const auto role = std::dynamic_pointer_cast<RoleCard>(triggerCard);
    if (!role) return true;
    // This tag goes before PoJia on a card that has both: it takes all the armour, PoJia only the
    // amount that its tag gives.
    if (targetCard->HasTag(TagIds::HuiShang)) {
        constexpr int heavyLoss = 40;
        const int change = role->AddArmor(-role->armor, ArmorChangeSource::Tag, targetCard);
        // A loss comes back as a negative change: -45 counts, -39 does not.
        if (role == RoleCard::Me && -change >= heavyLoss) Finds::Now().Achievement(AchieveIds::Lost40ArmorAtOnce);
    } else if (const auto tag = targetCard->GetTag<PoJiaTag>(TagIds::PoJia)) {
        role->AddArmor(-tag->ArmorSub(), ArmorChangeSource::Tag, targetCard);
    }
    return true;
}

void Ninja2Filter::AddFilter() {
    GameLogic::cardEffectFilters.AddRegular(Only<Ninja2Filter>());
}

bool Ninja2Filter::DoFilter(const NormalCardPtr& card, const ViewPtr& /*view*/, const CardPtr& user) {
    const auto tag = user->GetTag<Ninja2Tag>(TagIds::Ninja2);
    // Checked before the draw, so that only this dart, used by someone with the tag, costs a
    // random number.
    if (!tag || card->Id() != CardIds::FeiBiao) return true;
    // Drawn before the role check, so that the run's random sequence moves on the same way whether
    // or not the user is a role.
    const float draw = Run().Random.NextFloat();
    const auto role = std::dynamic_pointer_cast<RoleCard>(user);
    if (role && draw <= tag->GetRateVal()) {
        // The hand gets a copy, because the thrown card goes on to its own effect.
        const auto dart = std::static_pointer_cast<NormalCard>(card->DeepCopy(false));
        Board().AddHandCard(role, dart, Board().GetCardView(user));
    }
    return true;
}

}  // namespace duskvale
