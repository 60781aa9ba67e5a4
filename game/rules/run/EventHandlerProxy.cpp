#include "game/rules/run/EventHandlerProxy.h"

#include <algorithm>

#include "game/framework/base/EM.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/BaseData.h"
#include "game/rules/run/CardsOfRun.h"

namespace duskvale {

CardSubscription::CardSubscription(std::string eventName, bool needsView, int score)
    : _eventName(std::move(eventName)), needsView(needsView), _score(score) {}

CardSubscription::Listening::~Listening() {
    if (!_eventId.empty()) EM::Remove(_eventId);
}

void CardSubscription::Subscribe() {
    now->_eventId =
        EM::Add(_eventName, _score, [this](const std::string&, const std::any& event) { HandleEvent(event); });
    now->_emptyTriggerCount = 0;
}

void CardSubscription::SetHandlerScore(int score) {
    _score = score;
    if (now->_eventId.empty()) return;
    RemoveHandler();
    Subscribe();
}

void CardSubscription::RemoveHandler() {
    if (!now->_eventId.empty()) EM::Remove(std::exchange(now->_eventId, {}));
}

void CardSubscription::AddCard(const CardPtr& card) {
    if (!card || std::find(now->_nowCards.begin(), now->_nowCards.end(), card) != now->_nowCards.end()) return;
    now->_nowCards.push_back(card);
    if (now->_eventId.empty()) Subscribe();
}

void CardSubscription::RemoveCard(CardPtr card) {
    std::erase(now->_nowCards, card);
}

void CardSubscription::HandleEvent(const std::any& event) {
    if (now->_nowCards.empty()) {
        constexpr int patience = 5;
        if (++now->_emptyTriggerCount >= patience) RemoveHandler();
        return;
    }
    now->_emptyTriggerCount = 0;
    if (!Accepts(event)) return;
    if (beforeHandle) beforeHandle();
    for (const CardPtr& card : std::vector(now->_nowCards)) {
        if (std::find(now->_nowCards.begin(), now->_nowCards.end(), card) == now->_nowCards.end()) continue;
        if (card->dataId == 0 || RunCards().GetCardByDataId(card->dataId) != card) {
            RemoveCard(card);
            continue;
        }
        if (!needsView || Board().GetCardView(card)) Tell(card, event);
    }
    if (afterHandle) afterHandle();
}

}  // namespace duskvale
