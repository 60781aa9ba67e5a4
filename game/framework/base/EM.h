#pragma once
#include <any>
#include <cstdint>
#include <string>
#include <type_traits>
#include <utility>

#include "game/framework/base/Callback.h"

namespace duskvale {

// Receives the event's name and its payload (texts travel as std::string).
using EventCallback = BasicCallback<const std::string&, const std::any&>;

// The event bus: who sends and who listens need not know each other. Main thread only.
// Higher scores are called first. What a listener adds or removes during a dispatch of the same event takes effect
// after that dispatch; a listener whose owner is gone is skipped and forgotten.
//
// An event is a struct that names itself and holds what listeners get:
//     struct CardDied { static constexpr const char* Name = "cardDie"; CardPtr card; };
//     EM::Send(CardDied{card});
//     EM::Add<CardDied>(life, [](const CardDied& event) { ... });
class EM {
  public:
    // The call may leave out the event if it needs nothing of it. It is silent once `life` has ended.
    template <class Event, class Call>
    static std::string Add(WeakOwner life, Call call, std::int32_t score = 0) {
        return Add(Event::Name, score, Listener<Event>(std::move(life), std::move(call)));
    }
    template <class Event, class Call>
    static std::string AddOnce(WeakOwner life, Call call, std::int32_t score = 0) {
        return AddOnce(Event::Name, score, Listener<Event>(std::move(life), std::move(call)));
    }
    template <class Event>
    requires requires { Event::Name; }
    static void Send(Event event, bool now = true) { Send(Event::Name, std::any(std::move(event)), now); }

    // The same by name alone, where the event is only known while the game runs.
    //
    // All of these return an id for Remove.
    static std::string Add(const std::string& event, EventCallback callback);
    static std::string Add(const std::string& event, std::int32_t score, EventCallback callback);
    // Removed after its first call; one that threw stays.
    static std::string AddOnce(const std::string& event, EventCallback callback);
    static std::string AddOnce(const std::string& event, std::int32_t score, EventCallback callback);

    static void Remove(const std::string& id);
    // Removes the latest listener of the event that was added with an equal callback.
    static void Remove(const std::string& event, const EventCallback& callback);

    // With `now` the listeners have run when Send returns, else they run in the next tick.
    static void Send(const std::string& event, std::any payload = {}, bool now = true);

  private:
    template <class Event, class Call>
    static EventCallback Listener(WeakOwner life, Call call) {
        return {std::move(life), [call = std::move(call)](const std::string&, const std::any& payload) mutable {
                    if constexpr (std::is_invocable_v<Call&, const Event&>) {
                        // Another type under this name is a mistake: it throws, and the bus reports it.
                        call(std::any_cast<const Event&>(payload));
                    } else {
                        call();
                    }
                }};
    }
};

}  // namespace duskvale
