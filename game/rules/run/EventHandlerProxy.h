#pragma once
#include <any>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "game/framework/base/Session.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// What the proxies of all events have in common.
class CardSubscription {
  public:
    virtual ~CardSubscription() = default;
    CardSubscription(const CardSubscription&) = delete;
    CardSubscription& operator=(const CardSubscription&) = delete;

    // The priority on the bus.
    void SetHandlerScore(int score);
    void RemoveHandler();
    void AddCard(const CardPtr& card);
    void RemoveCard(CardPtr card);

    // Run once for each accepted event, before and after the cards.
    std::function<void()> beforeHandle;
    std::function<void()> afterHandle;

  protected:
    CardSubscription(std::string eventName, bool needsView, int score);

  private:
    virtual bool Accepts(const std::any& event) const = 0;
    virtual void Tell(const CardPtr& card, const std::any& event) = 0;

    void HandleEvent(const std::any& event);
    void Subscribe();

    struct Listening {
        std::string _eventId;
        std::vector<CardPtr> _nowCards;
        // Events in a row that found no card; the fifth ends the subscription.
        int _emptyTriggerCount = 0;

        ~Listening();
    };
    // The cards of one player.
    PerPlayer<Listening> now;
    std::string _eventName;
    bool needsView;
    int _score = 0;
};

// One bus subscription for all live cards of a class: it forwards the event to each registered card that is still in
// the run, and drops the others. A class keeps one for each event it needs, for the life of the process; a card
// registers when it is shown and leaves when it is hidden.
template <class Event>
class EventHandlerProxy : public CardSubscription {
  public:
    // The handler takes the card, and the event if it needs it. Cards without a view on the board are skipped unless
    // `needsView` is false.
    template <class Handler>
    explicit EventHandlerProxy(Handler call, bool needsView = true, int score = 0)
        : CardSubscription(Event::Name, needsView, score) {
        if constexpr (std::is_invocable_v<Handler&, const CardPtr&, const Event&>) {
            handler = [call = std::move(call)](const CardPtr& card, const std::any& event) {
                call(card, std::any_cast<const Event&>(event));
            };
        } else {
            // It also hears events that are sent by their name alone.
            handler = [call = std::move(call)](const CardPtr& card, const std::any&) { call(card); };
        }
    }

    // An event that it rejects is ignored.
    std::function<bool(const Event&)> paramCheck;

  private:
    bool Accepts(const std::any& event) const override {
        return !paramCheck || paramCheck(std::any_cast<const Event&>(event));
    }
    void Tell(const CardPtr& card, const std::any& event) override { handler(card, event); }

    std::function<void(const CardPtr&, const std::any&)> handler;
};

}  // namespace duskvale
