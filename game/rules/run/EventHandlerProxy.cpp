#include "game/rules/run/EventHandlerProxy.h"

#include <algorithm>

#include "game/framework/base/EM.h"
#include "game/rules/cards/BaseData.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/Board.h"

namespace duskvale {
namespace {

std::vector<CardSubscription*>& AllProxies() {
    static std::vector<CardSubscription*> all;
    return all;
}

}  // namespace

CardSubscription::CardSubscription(std::string eventName, bool needsView, int score)
    : _eventName(std::move(eventName)), needsView(needsView), _score(score) {
    AllProxies().push_back(this);
}

CardSubscription::~CardSubscription() {
    RemoveHandler();
    std::erase(AllProxies(), this);
}

void CardSubscription::Reset() {
    for (CardSubscription* proxy : AllProxies()) {
        proxy->RemoveHandler();
        proxy->_nowCards.clear();
    }
}

void CardSubscription::Subscribe() {
    _eventId = EM::Add(_eventName, _score, [this](const std::string&, const std::any& event) { HandleEvent(event); });
    _emptyTriggerCount = 0;
}

void CardSubscription::SetHandlerScore(int score) {
    _score = score;
    if (_eventId.empty()) return;
    RemoveHandler();
    Subscribe();
}

void CardSubscription::RemoveHandler() {
    if (!_eventId.empty()) EM::Remove(std::exchange(_eventId, {}));
}

void CardSubscription::AddCard(const CardPtr& card) {
    if (!card || std::find(_nowCards.begin(), _nowCards.end(), card) != _nowCards.end()) return;
    _nowCards.push_back(card);
    if (_eventId.empty()) Subscribe();
}

void CardSubscription::RemoveCard(CardPtr card) {
    std::erase(_nowCards, card);
}

void CardSubscription::HandleEvent(const std::any& event) {
    if (_nowCards.empty()) {
        constexpr int patience = 5;
        if (++_emptyTriggerCount >= patience) RemoveHandler();
        return;
    }
    _emptyTriggerCount = 0;
    if (!Accepts(event)) return;
    if (beforeHandle) beforeHandle();
    for (const CardPtr& card : std::vector(_nowCards)) {
        if (std::find(_nowCards.begin(), _nowCards.end(), card) == _nowCards.end()) continue;
        if (card->dataId == 0 || BaseMapData::Instance->GetCardByDataId(card->dataId) != card) {
            RemoveCard(card);
            continue;
        }
        if (!needsView || Board().GetCardView(card)) Tell(card, event);
    }
    if (afterHandle) afterHandle();
}

}  // namespace duskvale
