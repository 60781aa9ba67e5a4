#pragma once
#include <any>
#include <cstdint>
#include <string>

#include "game/framework/Callback.h"

namespace duskvale {

// Receives the event's name and its payload (texts travel as std::string).
using EventCallback = BasicCallback<const std::string&, const std::any&>;

// The event bus: who sends and who listens need not know each other. Main thread only.
// Higher scores are called first. What a listener adds or removes during a dispatch of the same event takes effect
// after that dispatch; a listener whose owner is gone is skipped and forgotten.
class EM {
  public:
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

    static void Reset();
};

}  // namespace duskvale
