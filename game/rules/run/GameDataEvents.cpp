// Connects the statistics to the events of the run.
#include <string>
#include <utility>
#include <vector>

#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/items/BaseFood.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/RunEvents.h"

namespace duskvale {
namespace {

// Of the bus: what RegisterEvent has added.
PerGame<std::vector<std::string>> enventIds;

// The statistics are told a frame later, when the operation is over and its state can be asked for.
template <class Event, class Tell>
void Listen(Tell tell) {
    enventIds->push_back(EM::Add<Event>({}, [tell](const Event& event) {
        if (!GameData::nowData) return;
        FM::Nextframe([tell, event] {
            if (GameData::nowData) tell(*GameData::nowData, event);
        });
    }));
}

// In a match the opponent's deeds pass by here as well.
bool IsMine(const CardPtr& role) {
    return role == RoleCard::Me;
}

void TellGot(GameData& data, const BaseData& card) {
    const auto* normal = dynamic_cast<const NormalCard*>(&card);
    // Coins count, although no hand can hold them.
    if (!normal || (!normal->CanInHand() && normal->cfg->cardType != CardType::Special)) return;
    const auto* food = dynamic_cast<const BaseFood*>(&card);
    data.OnCardGot(*normal->cfg, food && food->isRoast);
}

void TellValueChange(GameData& data, const CardValChangeData& change) {
    const CardPtr& role = RoleCard::Me;
    const ValChangeInfo& info = change.valChangeInfo;
    if (!role || (info.changeSource != role && info.sourceOwner != role)) return;
    GameData::Hit hit;
    hit.dataId = change.card->dataId;
    if (change.card->IsMonster()) hit.monster = static_cast<const BaseMonster&>(*change.card).MonsterType;
    hit.damage = -change.result.changeVal;
    hit.isDead = change.result.isDead;
    if (dynamic_cast<const NormalCard*>(info.changeSource.get())) hit.sourceCard = info.changeSource->Id();
    data.OnHit(hit);
}

}  // namespace

void GameData::RemoveEvent() {
    for (const std::string& id : std::exchange(*enventIds, {})) EM::Remove(id);
}

void GameData::RegisterEvent() {
    if (!enventIds->empty()) return;
    Listen<CardDieData>([](GameData& data, const CardDieData& death) {
        if (!death.card->IsMonster()) return;
        const bool isByRole = death.sourceOwner && death.sourceOwner == RoleCard::Me;
        data.OnMonsterDie(death.card->Id(), static_cast<const BaseMonster&>(*death.card).MonsterType, isByRole);
    });
    Listen<CardBeEatenData>([](GameData& data, const CardBeEatenData& eaten) {
        if (!IsMine(eaten.roleCard) || eaten.target->IsMonster()) return;
        data.OnCardEaten();
        TellGot(data, *eaten.target);
    });
    Listen<HandCardChangeData>([](GameData& data, const HandCardChangeData& change) {
        const bool isChoosing = BaseMapData::Instance && Run().gameStatus == GameStatus::Discard;
        if (IsMine(change.roleCard) && change.add && change.handCard && !isChoosing) TellGot(data, *change.handCard);
    });
    Listen<RoleArmorChangeData>([](GameData& data, const RoleArmorChangeData& change) {
        if (IsMine(change.roleCard)) data.OnArmorChange(change.changeVal);
    });
    Listen<RoleCoinsChanged>([](GameData& data, const RoleCoinsChanged& change) {
        if (IsMine(change.roleCard)) data.OnCoinChange(change.changeVal);
    });
    Listen<RoleHpChangeData>([](GameData& data, const RoleHpChangeData& change) {
        const bool isFood = change.changeSource && change.changeSource->DataType() == CardType::Food;
        if (isFood && IsMine(change.roleCard)) data.OnFoodHeal(change.changeVal);
    });
    Listen<RoleMaxHpChangeData>([](GameData& data, const RoleMaxHpChangeData&) { data.OnMaxHpChange(); });
    Listen<RoleDodged>([](GameData& data, const RoleDodged& dodge) {
        if (!IsMine(dodge.roleCard)) return;
        data.OnRoleDodge([&dodge] { return dodge.roleCard && dodge.roleCard->CheckCanSkill(dodge.blow); });
    });
    Listen<RoleTagChanged>([](GameData& data, const RoleTagChanged& change) {
        if (IsMine(change.roleCard)) data.OnRoleTagChange();
    });
    Listen<CardValChangeData>(TellValueChange);
    Listen<NextLevelReached>([](GameData& data, const NextLevelReached&) { data.OnNextLevel(); });
    // Both are asked for within the same operation, so they are noted at once.
    enventIds->push_back(EM::Add<CardEffectData>({}, [](const CardEffectData& effect) {
        if (!effect.suc) return;
        if (GameData::nowData) GameData::nowData->OnCardUsed(*effect.card->cfg, IsMine(effect.user));
        if (BaseMapData::Instance) Run().lastEffectCard = effect.card;
    }));
}

}  // namespace duskvale
