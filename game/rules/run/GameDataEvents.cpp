// Connects the statistics to the events of the run.
#include "game/data/Constants.h"
#include "game/framework/base/EM.h"
#include "game/framework/time/FM.h"
#include "game/rules/items/BaseFood.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/RunEvents.h"

namespace duskvale {
namespace {

using namespace Constants;

// The statistics are told a frame later, when the operation is over and its state can be asked for.
template <class Payload, class Tell>
void Listen(const char* event, Tell tell) {
    EM::Add(event, [tell](const std::string&, const std::any& payload) {
        const auto* data = std::any_cast<Payload>(&payload);
        if (!data || !GameData::nowData) return;
        FM::Nextframe([tell, data = *data] { tell(*GameData::nowData, data); });
    });
}

void TellGot(GameData& data, const BaseData& card) {
    const auto* normal = dynamic_cast<const NormalCard*>(&card);
    if (!normal || !normal->CanInHand()) return;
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

void GameData::RegisterEvent() {
    Listen<CardDieData>(Event::CardDie, [](GameData& data, const CardDieData& death) {
        if (!death.card->IsMonster()) return;
        const bool isByRole = death.source && death.source == RoleCard::Me;
        data.OnMonsterDie(death.card->Id(), static_cast<const BaseMonster&>(*death.card).MonsterType, isByRole);
    });
    Listen<CardBeEatenData>(Event::CardBeEaten, [](GameData& data, const CardBeEatenData& eaten) {
        if (eaten.source != RoleCard::Me || eaten.target->IsMonster()) return;
        data.OnCardEaten();
        TellGot(data, *eaten.target);
    });
    Listen<HandCardChangeData>(RoleEvent::RoleHandCardChange, [](GameData& data, const HandCardChangeData& change) {
        const bool isChoosing = BaseMapData::Instance && BaseMapData::Instance->gameStatus == GameStatus::Discard;
        if (change.add && change.handCard && !isChoosing) TellGot(data, *change.handCard);
    });
    Listen<RoleArmorChangeData>(RoleEvent::RoleArmorChange, [](GameData& data, const RoleArmorChangeData& change) {
        data.OnArmorChange(change.changeVal);
    });
    Listen<int>(RoleEvent::RoleCoinChange, [](GameData& data, int change) { data.OnCoinChange(change); });
    Listen<RoleHpChangeData>(RoleEvent::RoleHpChange, [](GameData& data, const RoleHpChangeData& change) {
        if (change.source && change.source->DataType() == CardType::Food) data.OnFoodHeal(change.changeVal);
    });
    Listen<RoleMaxHpChangeData>(RoleEvent::RoleMaxHpChange,
                                [](GameData& data, const RoleMaxHpChangeData&) { data.OnMaxHpChange(); });
    Listen<ValChangeInfo>(RoleEvent::RoleDodge, [](GameData& data, const ValChangeInfo& change) {
        data.OnRoleDodge([&change] { return RoleCard::Me && RoleCard::Me->CheckCanSkill(change); });
    });
    Listen<RolePtr>(RoleEvent::RoleTagChange, [](GameData& data, const RolePtr& role) {
        if (role == RoleCard::Me) data.OnRoleTagChange();
    });
    Listen<CardValChangeData>(Event::CardValueChange, TellValueChange);
    EM::Add(Event::NextLevel, [] {
        FM::Nextframe([] {
            if (GameData::nowData) GameData::nowData->OnNextLevel();
        });
    });
    // Both are asked for within the same operation, so they are noted at once.
    EM::Add(Event::CardEffect, [](const std::string&, const std::any& payload) {
        const auto* effect = std::any_cast<CardEffectData>(&payload);
        if (!effect || !effect->suc) return;
        if (GameData::nowData) GameData::nowData->OnCardUsed(*effect->card->cfg);
        if (BaseMapData::Instance) BaseMapData::Instance->lastEffectCard = effect->card;
    });
}

}  // namespace duskvale
