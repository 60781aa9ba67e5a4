/*
 * Lets the runes that a role wears act when something happens to it. Init ties kills, finished
 * moves and weapon use to DoHandler; the filter it adds gets there through PlayerEatCard.
 * DoHandler walks the rune table, asks HandlerOf which worn runes fit the trigger, checks rest,
 * chance and condition, and calls the effect. The state lies in the role: nowFuWen holds its
 * runes, fuWenTriggerTurn the step at which each kind last acted. GetRuneAttr works apart from
 * this and adds up what the worn runes give.
 */
#include "game/rules/run/FuwenManager.h"

#include "game/data/config/CfgManager.h"
#include "game/data/ids/RuneIds.h"
#include "game/data/stores/FuWenData.h"
#include "game/framework/base/EM.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/EatFilters.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/RunLog.h"

namespace duskvale {
namespace {

using Trigger = FuWenTriggerType;

// What has happened to the role.
struct Moment {
    RolePtr role;
    // The monster killed, the card stepped onto or the weapon used.
    CardPtr card;
    // What the weapon has lost.
    int worn = 0;
};

void GainCoins(const Moment& moment, int val) {
    constexpr int shownCoins = 3;
    CardUtils::AddRoleCoin(moment.role, shownCoins, val, Board().GetCardView(moment.role));
}

void WinOtherworldCards(const Moment& moment, int val) {
    // An opponent's are not the player's.
    if (moment.role != RoleCard::Me) return;
    GameData::FuWenAdGet(val);
    RunScreen::Now().PlayCardsWon(Board().GetCellView(moment.card->Pos()));
}

void SpareWeapon(const Moment& moment, int /*val*/) {
    // Adds to the weapon the amount that the attack event reported.
    moment.card->ValChange({nullptr, moment.worn, moment.role, ChangeType::Soul, NatureType::None, ChangeWay::Space});
}

void TakeToHand(const Moment& moment, int /*val*/) {
    // The cast relies on FitsIntoHand, which DoHandler calls first and which lets only a
    // NormalCard through. The hand gets a copy, not the card that was stepped onto.
    const auto copy = std::static_pointer_cast<NormalCard>(moment.card->DeepCopy(false));
    Board().AddHandCard(moment.role, copy, Board().GetCardView(moment.role));
}

void Heal(const Moment& moment, int val) {
    const ValChangeInfo gain(nullptr, val, moment.role, ChangeType::Physical, NatureType::None, ChangeWay::Space);
    const ValChangeResult result = moment.role->ValChange(gain);
    CardUtils::PlayValChangeText(Board().GetCardView(moment.role), gain, result);
}

bool FitsIntoHand(const Moment& moment) {
    const auto card = std::dynamic_pointer_cast<NormalCard>(moment.card);
    // A full hand would burn the card.
    return card && card->CanInHand() && Run().HasRoomInHand(*moment.role);
}

// What a rune kind waits for, what it does, and an extra condition. An empty suits means no
// condition. An empty deal is allowed for RoleInit kinds, because DoHandler is not called with
// that trigger.
struct Handler {
    Trigger trigger = Trigger::None;
    void (*deal)(const Moment& moment, int val) = nullptr;
    bool (*suits)(const Moment& moment) = nullptr;
};

Handler HandlerOf(int kind) {
    switch (kind) {
        case RuneIds::Greed:
            return {Trigger::MonsterDie, GainCoins};
        case RuneIds::OtherworldGate:
            return {Trigger::MonsterDie, WinOtherworldCards};
        case RuneIds::Capacity:
        case RuneIds::Life:
        case RuneIds::Armour:
            // Nothing to run for these: their values count through GetRuneAttr.
            return {Trigger::RoleInit};
        case RuneIds::WeaponMaster:
            return {Trigger::PlayerAttack, SpareWeapon};
        case RuneIds::HandMaster:
            return {Trigger::PlayerEatCard, TakeToHand, FitsIntoHand};
        case RuneIds::Recovery:
            return {Trigger::PlayerMoveEnd, Heal};
        default:
            // No call of DoHandler uses the trigger None, so a kind not listed here does not act.
            return {};
    }
}

// The role's runes for the moment have their chance, in the order of the table. True when one has acted.
bool DoHandler(Trigger trigger, const Moment& moment) {
    // A fallen role's runes rest: none may heal it before its death counts.
    if (!BaseMapData::Instance || !moment.role || moment.role->isDead) return false;
    RoleCard& role = *moment.role;
    if (role.nowFuWen.empty()) return false;
    const int step = Run().StepCount();
    bool fired = false;
    for (const auto& [kind, cfg] : CfgManager::GetAllFuWen()) {
        const Handler handler = HandlerOf(kind);
        const std::shared_ptr<FuWenData>* worn = role.nowFuWen.Get(kind);
        if (handler.trigger != trigger || !worn) continue;
        // A pointer of its own keeps the rune alive even if its effect changes nowFuWen.
        const std::shared_ptr<FuWenData> rune = *worn;
        const FuWenVal values = *rune->Value();
        const int* acted = role.fuWenTriggerTurn.Get(kind);
        // A rune that has not acted yet counts as if it had at step 0. With a cd of 3, one that
        // acted at step 7 still rests at 8 and 9 and may act again at 10.
        const int last = acted ? *acted : 0;
        RunLog("符文:", kind, ",triggerTurn:", last, ",cd:", values.cd, ",nowStep:", step);
        // One that rests keeps the later ones from acting.
        if (step < last + values.cd) return false;
        // Drawn before the check, so that the run's luck does not depend on it.
        const double draw = Run().Random.NextDouble();
        // With a pro of 0.3, a draw of 0.25 passes and one of 0.4 does not.
        if (draw > values.pro) continue;
        if (handler.suits && !handler.suits(moment)) continue;
        // Noted before the effect runs: if that sets off the same trigger again within this step,
        // a rune with a cd of 1 or more is already resting. A rune that failed its draw or
        // condition is not noted and may try again at the next trigger.
        role.fuWenTriggerTurn[kind] = step;
        Show().PlayRune(*rune, Board().GetCardView(moment.role));
        handler.deal(moment, values.val);
        fired = true;
    }
    return fired;
}

}  // namespace

void FuwenManager::Init() {
    EM::Add<CardDieData>({}, [](const CardDieData& death) {
        if (!death.card->IsMonster()) return;
        // The killer's owner may be no role. The cast then gives null, and DoHandler stops at its
        // first check.
        DoHandler(Trigger::MonsterDie, {std::dynamic_pointer_cast<RoleCard>(death.sourceOwner), death.card});
    });
    EM::Add<MoveCompleted>({}, [](const MoveCompleted& move) {
        // No card comes with a move, so an effect for this trigger must not read moment.card.
        DoHandler(Trigger::PlayerMoveEnd, {move.role, nullptr});
    });
    EM::Add<PlayerAttackData>({}, [](const PlayerAttackData& attack) {
        DoHandler(Trigger::PlayerAttack, {attack.weaponCard->Owner(), attack.weaponCard, attack.val});
    });
    EatCardFuWenFilter::AddFilter();
}

FuWenTriggerType FuwenManager::GetTriggerType(int kind) {
    return HandlerOf(kind).trigger;
}

bool FuwenManager::PlayerEatCard(const RolePtr& role, const CardPtr& card) {
    return DoHandler(Trigger::PlayerEatCard, {role, card});
}

void FuwenManager::TempRuneUpgrade(RoleCard& role, const std::shared_ptr<FuWenData>& rune) {
    const Trigger trigger = GetTriggerType(rune->fuWenCfgId);
    // DoHandler would not fire such runes, so they are not put on here.
    if (trigger == Trigger::None || trigger == Trigger::RoleInit) return;
    // Replaces a rune of the same kind. Its last step is kept by kind in fuWenTriggerTurn and is
    // not reset, so the new rune takes over the old one's rest.
    role.nowFuWen.insert_or_assign(rune->fuWenCfgId, rune);
}

RuneBonus FuwenManager::GetRuneAttr(const RoleCard& role) {
    RuneBonus bonus;
    for (const auto& [kind, rune] : role.nowFuWen) {
        // A rune without values still adds its properties below.
        if (const FuWenVal* values = rune->Value()) bonus.Add(kind, values->val);
        for (const auto& [property, amount] : rune->property) bonus.Add(property, amount);
    }
    return bonus;
}

}  // namespace duskvale
