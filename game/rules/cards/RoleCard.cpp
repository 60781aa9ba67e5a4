#include "game/rules/cards/RoleCard.h"

#include <algorithm>
#include <charconv>

#include "engine/base/Json.h"
#include "game/data/config/DailyChallengeCfg.h"
#include "game/data/config/Enums.h"
#include "game/data/ids/AchieveIds.h"
#include "game/data/stores/FuWenData.h"
#include "game/data/stores/UserRoleData.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/GlobalData.h"
#include "game/protocol/records/PlayerRecords.h"
#include "game/protocol/records/RunStart.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunLog.h"
#include "game/rules/tags/BaseTag.h"
#include "game/rules/tags/IShield.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {

RolePtr RoleCard::Me;
static const ResetWithPlayer reset(RoleCard::Me);

// ---- HP -----------------------------------------------------------------------------------------------------------

ValChangeResult RoleCard::DoValChange(const ValChangeInfo& change) {
    if (change.val >= 0) return Resume(change);
    // What his shields send back lands once he has taken the blow: a dead archer's arrow pierces armour as well.
    ValChangeResult result;
    Volley::AtOnce([&] { result = Hurt(change); });
    return result;
}

ValChangeInfo RoleCard::PassShields(ValChangeInfo change, bool isMock) const {
    if (change.type == ChangeType::Soul) return change;
    const auto asked = shields;
    for (const auto& shield : asked) {
        change = shield->Hurt(change, isMock);
        if (change.val >= 1) break;
    }
    return change;
}

int RoleCard::ArmorShare(const ValChangeInfo& change) const {
    const bool isPierced = change.sourceOwner && change.sourceOwner->HasTag(TagIds::ChuanTou);
    return change.type == ChangeType::Physical && !isPierced ? std::clamp(-change.val, 0, armor) : 0;
}

ValChangeResult RoleCard::Hurt(const ValChangeInfo& change) {
    ValChangeInfo left = PassShields(change, false);
    std::erase_if(shields, [](const auto& shield) { return shield->Left() <= 0; });
    if (left.val > 0) return Resume(left);

    ValChangeResult result;
    result.before = nowHp;
    if (const int share = ArmorShare(left); share > 0) {
        AddArmor(-share, ArmorChangeSource::Hurt, left.sourceOwner);
        left.val += share;
        result.changeArmor = -share;
    }
    if (left.val < 0) {
        nowHp = std::max(0, nowHp + left.val);
        // The event tells the whole damage, whatever HP there was.
        EM::Send(RoleHpChangeData{left.changeSource, left.sourceOwner, Self(), left.val});
        if (IsOutOfHp()) {
            isDead = true;
            // How an opponent falls is not the player's doing.
            const bool isMine = Me.get() == this;
            if (isMine && HasTag(TagIds::DongShang)) Finds::Now().Achievement(AchieveIds::DiedFrozen);
            if (isMine && HasTag(TagIds::RanShao)) Finds::Now().Achievement(AchieveIds::DiedBurning);
        }
        if (Me.get() == this) GameData::RoleBeHit();
    }
    result.changeVal = nowHp - result.before;
    result.isDead = isDead;
    return result;
}

ValChangeResult RoleCard::Resume(const ValChangeInfo& change) {
    if (change.val < 0) return Hurt(change);
    ValChangeResult result;
    result.before = nowHp;
    // Only a revival helps the dead.
    if (isDead || nowHp == originalMaxHp) return result;
    const bool isFood = change.changeSource && change.changeSource->DataType() == CardType::Food;
    const int amount = isFood && HasTag(TagIds::RanShao) ? change.val / 2 : change.val;
    result.changeVal = std::min(originalMaxHp - nowHp, amount);
    nowHp += result.changeVal;
    EM::Send(RoleHpChangeData{change.changeSource, change.sourceOwner, Self(), result.changeVal});
    return result;
}

bool RoleCard::CheckCanSkill(const ValChangeInfo& change) const {
    const ValChangeInfo left = PassShields(change, true);
    return left.val < 1 && nowHp + left.val + ArmorShare(left) <= 0;
}

int RoleCard::AddMaxHp(int addVal, const CardPtr& source, const CardPtr& user, int resumeVal) {
    constexpr int top = 998, limit = 100;
    if (originalMaxHp > top) return 0;
    // Whoever has more already keeps it.
    if (originalMaxHp + addVal > limit) addVal = std::max(0, limit - originalMaxHp);
    originalMaxHp += addVal;
    EM::Send(RoleMaxHpChangeData{Self(), addVal});
    if (resumeVal > 0) Resume({source, resumeVal, user});
    return addVal;
}

void RoleCard::Resurrection() {
    for (const TagPtr& tag : GetBadTags()) tag->Purify(true);
    waitTag.clear();
    isDead = false;
    const int gained = originalMaxHp - nowHp;
    nowHp = originalMaxHp;
    EM::Send(RoleHpChangeData{Self(), Self(), Self(), gained});
}

// ---- Armour, coins, weapon ----------------------------------------------------------------------------------------

int RoleCard::AddArmor(int amount, ArmorChangeSource source, const CardPtr& card) {
    if (amount > 0 && HasTag(TagIds::DongShang)) amount = 1;
    const int before = armor;
    armor = std::clamp(armor + amount, 0, MaxArmor);
    EM::Send(RoleArmorChangeData{AsRole(Self()), armor - before, source, card});
    return armor - before;
}

int RoleCard::AddCoins(int coin) {
    const int before = coins;
    coins = std::max(0, coins + coin);
    if (coins != before) EM::Send(RoleCoinsChanged{AsRole(Self()), coins - before});
    return coins - before;
}

void RoleCard::SetWeapon(const WeaponPtr& weapon) {
    if (NowWeapon && weapon && NowWeapon->Id() == weapon->Id()) {
        // Afterwards the held weapon has the values of both, at the higher level of the two.
        const int base = NowWeapon->GetBaseVal();
        NowWeapon->baseLv = std::max(NowWeapon->GetNowLv(), weapon->GetNowLv());
        const int amount = weapon->GetFinalVal() + base - NowWeapon->GetBaseVal();
        NowWeapon->ValChange({weapon, amount, weapon, ChangeType::System, NatureType::None, ChangeWay::Space});
        if (const ViewPtr view = Board().GetCardView(Self())) {
            Show().PlayNumber(weapon->GetFinalVal(), NumberStyle::Default, Spot(view, Spot::Weapon));
            EM::Send(WeaponJoined{});
        }
    } else {
        NowWeapon = weapon;
        if (weapon) weapon->SetOwner(AsRole(Self()));
    }
    EM::Send(RoleWeaponChangeData{AsRole(Self()), NowWeapon});
}

void RoleCard::AddScapegoat(const std::shared_ptr<IShield>& shield) {
    if (std::find(shields.begin(), shields.end(), shield) != shields.end()) return;
    shields.push_back(shield);
    std::stable_sort(shields.begin(), shields.end(),
                     [](const auto& a, const auto& b) { return a->Sort() < b->Sort(); });
}

bool RoleCard::RemoveScapegoat(const IShield* shield) {
    return std::erase_if(shields, [shield](const auto& held) { return held.get() == shield; }) > 0;
}

void RoleCard::RemoveTag(const std::string& tagId) {
    if (const TagPtr tag = GetTag(tagId)) {
        if (const IShield* shield = tag->AsShield()) RemoveScapegoat(shield);
    }
    BaseData::RemoveTag(tagId);
}

bool RoleCard::AddCrystal(int color) {
    if (Crystals().size() >= MaxCrystals) return false;
    crystalArray.push_back(color);
    return true;
}

void RoleCard::SetStepLeft(int steps) {
    _stepLeft = steps;
    EM::Send(RoleStepsChanged{});
}

// ---- Turns --------------------------------------------------------------------------------------------------------

CountDown RoleCard::TurnOver() {
    const CountDown token = BaseData::TurnOver();
    if (handCards.empty()) return token;
    std::vector<CountDown> tokens;
    for (const NormalCardPtr& card : std::vector(handCards)) tokens.push_back(card->TurnOver());
    return CountDown::Start(tokens);
}

CountDown RoleCard::TurnEffect() {
    if (handCards.empty()) return {};
    std::vector<CountDown> tokens;
    for (const NormalCardPtr& card : std::vector(handCards)) tokens.push_back(card->TurnEffect());
    return CountDown::Start(tokens);
}

// ---- The start of a run -------------------------------------------------------------------------------------------

void RoleCard::Init(const std::vector<int>& /*initParam*/) {
    handCards.clear();
}

void RoleCard::NewGameStart() {
    if (const DailyChallengeCfg* challenge = Run().Challenge()) {
        for (const std::string& text : challenge->initHc) {
            int id = 0;
            std::from_chars(text.data(), text.data() + text.size(), id);
            if (const NormalCardPtr card = CardFactory::CreateCard(id)) {
                Run().AddToHand(AsRole(Self()), card);
            }
        }
    }
    timeoutCount = 0;
    gameState = RoleGameState::TurnEnd;
    gitterColor = GlobalData::IsNowUser(userId) ? engine::Color{0, 0, 1, 1} : engine::Color{1, 0, 0, 1};
}

int RoleCard::GetNowLv() const {
    if (lv > 0) return lv;
    const auto owned = UserRoleData::GetUserRoleData(Id());
    return owned ? owned->lv : 1;
}

void RoleCard::SetProperties(const StartRoleInfo& info) {
    originalMaxHp = info.maxHp;
    armor = info.armor;
    maxHandCards = info.handCardCount;
    lv = std::max(1, info.lv);
}

void RoleCard::RegisterRunes(const std::vector<Rune>& runes) {
    nowFuWen = {};
    fuWenTriggerTurn = {};
    propertiesAdditionPro = {};
    // Of each kind only the last one counts, as for the server's BonusOf.
    for (const Rune& rune : runes) nowFuWen.insert_or_assign(rune->fuWenCfgId, rune);
    coins = 0;
    soulPro = SoulPro;
}

void RoleCard::TakeBaseProperties() {
    const int level = GetNowLv();
    originalMaxHp = cfg->GetMaxHp(level);
    armor = cfg->GetArmor(level);
    maxHandCards = cfg->GetHandCardCount(level);
}

void RoleCard::TakeChallengeProperties() {
    const DailyChallengeCfg* challenge = BaseMapData::Instance ? Run().Challenge() : nullptr;
    if (!challenge) return;
    for (const auto& [property, value] : challenge->playerProperty) {
        if (property == PlayerPropertyType::MaxHp) originalMaxHp = value;
        if (property == PlayerPropertyType::Armor) armor = value;
        if (property == PlayerPropertyType::HandCard) maxHandCards = value;
    }
}

void RoleCard::SetRuneTrigger(const std::vector<Rune>& runes) {
    RegisterRunes(runes);
    TakeChallengeProperties();
}

void RoleCard::SetRuneProperties(const std::vector<Rune>& runes) {
    RegisterRunes(runes);
    TakeBaseProperties();
}

void RoleCard::ResetProperties(const std::vector<Rune>& runes) {
    RegisterRunes(runes);
    TakeBaseProperties();
    TakeChallengeProperties();
}

// ---- Voice --------------------------------------------------------------------------------------------------------

void RoleCard::PlayVoice() {
    const std::string voice = RandomTools::RandomOne(Voices());
    RunLog("voice = ", voice);
    Show().PlayVoice(voice);
}

void RoleCard::StopVoice() {
    Show().StopVoice();
}

// ---- Copies and JSON ----------------------------------------------------------------------------------------------

void RoleCard::LoadSuc() {
    shields.clear();
    BaseData::LoadSuc();
    if (NowWeapon) NowWeapon->SetOwner(AsRole(Self()));
    for (const NormalCardPtr& card : handCards) card->LoadSuc();
}

CardPtr RoleCard::DeepCopy(bool isHistory) const {
    const RolePtr copy = AsRole(BaseData::DeepCopy(isHistory));
    if (NowWeapon) {
        copy->NowWeapon = std::static_pointer_cast<BaseWeapon>(NowWeapon->DeepCopy(isHistory));
        copy->NowWeapon->SetOwner(copy);
    }
    for (NormalCardPtr& card : copy->handCards) {
        card = std::static_pointer_cast<NormalCard>(card->DeepCopy(isHistory));
    }
    // The copy is shielded by its own tags. Emptied shields had left the list, and stay out.
    copy->shields.clear();
    for (const TagPtr& tag : tags) {
        const IShield* shield = tag->AsShield();
        const bool isActive =
            std::any_of(shields.begin(), shields.end(), [=](const auto& s) { return s.get() == shield; });
        if (!shield || !isActive) continue;
        const TagPtr copied = copy->GetTag(tag->TagId());
        copy->AddScapegoat(std::shared_ptr<IShield>(copied, copied->AsShield()));
    }
    return copy;
}

void RoleCard::Members(engine::JsonMembers& json) {
    BaseData::Members(json);
    json("weapon", NowWeapon);
    json("mh", originalMaxHp);
    json("nh", nowHp);
    json("c", coins);
    json("a", armor);
    json("hc", handCards);
    json("mhc", maxHandCards);
    json("sl", _stepLeft);
    json("cl", crystalArray);
    json("spro", soulPro);
    json("userId", userId);
    json("lv", lv);
    json("crazy", crazyTurn);
    json("roleState", gameState);
    if (json.IsReading()) std::erase(handCards, nullptr);  // of kinds that are no more
}

RolePtr RoleCard::FromJson(const engine::Json& in) {
    return std::dynamic_pointer_cast<RoleCard>(BaseData::FromJson(in));
}

}  // namespace duskvale
