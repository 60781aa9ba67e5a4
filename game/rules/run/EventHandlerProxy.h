#pragma once
#include <any>
#include <functional>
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
    CardSubscription(const CardSubscription&) = delete;
    CardSubscription& operator=(const CardSubscription&) = delete;

    void AddCard(const CardPtr& card);
    void RemoveCard(CardPtr card);

  protected:
    using Handler = std::function<void(const CardPtr&, const std::any& event)>;
    CardSubscription(std::string event, Handler handler, bool needsView, int score);
    ~CardSubscription() = default;

  private:
    void HandleEvent(const std::any& event);

    // Of one run, so that the order in which cards are told never depends on the runs before it.
    struct Listening {
        std::string id;
        std::vector<CardPtr> cards;
        // Events in a row that found no card; the fifth ends the subscription.
        int inVain = 0;

        ~Listening() { Stop(); }
        void Stop();
    };
    PerRun<Listening> now;
    const std::string event;
    const Handler handler;
    const bool needsView;
    const int score;
};

// One bus subscription for all live cards of a class: it forwards the event to each registered card that is still in
// the run, and drops the others. A class keeps one for each event it needs, for the life of the process; a card
// registers when it is shown and leaves when it is hidden.
template <class Event>
class EventHandlerProxy : public CardSubscription {
  public:
    // The handler takes the card, and the event if it needs it. Cards without a view on the board are skipped unless
    // `needsView` is false.
    template <class Call>
    explicit EventHandlerProxy(Call call, bool needsView = true, int score = 0)
        : CardSubscription(
              Event::Name,
              [call = std::move(call)](const CardPtr& card, const std::any& event) {
                  if constexpr (std::is_invocable_v<const Call&, const CardPtr&, const Event&>)
                      call(card, std::any_cast<const Event&>(event));
                  else  // also events that are sent by their name alone
                      call(card);
              },
              needsView, score) {}
};

}  // namespace duskvale
