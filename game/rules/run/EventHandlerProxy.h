#pragma once
#include <any>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/rules/Fwd.h"

namespace duskvale {

// One bus subscription for all live cards of a class: it forwards the event to each registered card that is still in
// the run, and drops the others. A class keeps one for each event it needs, for the life of the process; a card
// registers when it is shown and leaves when it is hidden.
class EventHandlerProxy {
  public:
    // `view` is the card's view on the board, none when it has none.
    using Handler = std::function<void(const CardPtr& card, const ViewPtr& view)>;

    // Cards without a view are skipped unless `needsView` is false.
    EventHandlerProxy(std::string eventName, Handler handler, bool needsView = true, int score = 0);

    ~EventHandlerProxy();
    EventHandlerProxy(const EventHandlerProxy&) = delete;
    EventHandlerProxy& operator=(const EventHandlerProxy&) = delete;

    // Every proxy forgets its cards and its subscription.
    static void Reset();

    // The priority on the bus.
    void SetHandlerScore(int score);
    void RemoveHandler();
    void AddCard(const CardPtr& card);
    void RemoveCard(const CardPtr& card);

    // The payload of the event that is being handled.
    const std::any& EventData() const { return *eventData; }

    // An event whose payload it rejects is ignored.
    std::function<bool(const std::any&)> paramCheck;
    // Run once for each accepted event, before and after the cards.
    std::function<void()> beforeHandle;
    std::function<void()> afterHandle;

  private:
    void HandleEvent(const std::any& payload);
    void Subscribe();

    std::string _eventId;
    std::string _eventName;
    std::vector<CardPtr> _nowCards;
    Handler handler;
    bool needsView;
    const std::any* eventData = nullptr;
    // Events in a row that found no card; the fifth ends the subscription.
    int _emptyTriggerCount = 0;
    int _score = 0;
};

}  // namespace duskvale
