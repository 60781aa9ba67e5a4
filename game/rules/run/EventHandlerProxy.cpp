#include "game/rules/run/EventHandlerProxy.h"

#include <algorithm>

#include "game/framework/base/EM.h"
#include "game/rules/cards/BaseData.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/BoardPresence.h"

namespace duskvale {
namespace {

std::vector<EventHandlerProxy*>& AllProxies() {
    static std::vector<EventHandlerProxy*> all;
    return all;
}

}  // namespace

EventHandlerProxy::EventHandlerProxy(std::string eventName, Handler handler, bool needsView, int score)
    : _eventName(std::move(eventName)), handler(std::move(handler)), needsView(needsView), _score(score) {
    AllProxies().push_back(this);
}

EventHandlerProxy::~EventHandlerProxy() {
    RemoveHandler();
    std::erase(AllProxies(), this);
}

void EventHandlerProxy::Reset() {
    for (EventHandlerProxy* proxy : AllProxies()) {
        proxy->RemoveHandler();
        proxy->_nowCards.clear();
    }
}

void EventHandlerProxy::Subscribe() {
    _eventId =
        EM::Add(_eventName, _score, [this](const std::string&, const std::any& payload) { HandleEvent(payload); });
    _emptyTriggerCount = 0;
}

void EventHandlerProxy::SetHandlerScore(int score) {
    _score = score;
    if (_eventId.empty()) return;
    RemoveHandler();
    Subscribe();
}

void EventHandlerProxy::RemoveHandler() {
    if (!_eventId.empty()) EM::Remove(std::exchange(_eventId, {}));
}

void EventHandlerProxy::AddCard(const CardPtr& card) {
    if (!card || std::find(_nowCards.begin(), _nowCards.end(), card) != _nowCards.end()) return;
    _nowCards.push_back(card);
    if (_eventId.empty()) Subscribe();
}

void EventHandlerProxy::RemoveCard(const CardPtr& card) {
    std::erase(_nowCards, card);
}

void EventHandlerProxy::HandleEvent(const std::any& payload) {
    if (_nowCards.empty()) {
        constexpr int patience = 5;
        if (++_emptyTriggerCount >= patience) RemoveHandler();
        return;
    }
    _emptyTriggerCount = 0;
    if (paramCheck && !paramCheck(payload)) return;
    // What a handler does may send the same event again.
    struct Nested {
        const std::any*& now;
        const std::any* before;
        ~Nested() { now = before; }
    } nested{eventData, std::exchange(eventData, &payload)};
    if (beforeHandle) beforeHandle();
    for (const CardPtr& card : std::vector(_nowCards)) {
        if (std::find(_nowCards.begin(), _nowCards.end(), card) == _nowCards.end()) continue;
        if (card->dataId == 0 || BaseMapData::Instance->GetCardByDataId(card->dataId) != card) {
            RemoveCard(card);
            continue;
        }
        const ViewPtr view = Board().GetCardView(card);
        if (view || !needsView) handler(card, view);
    }
    if (afterHandle) afterHandle();
}

}  // namespace duskvale
