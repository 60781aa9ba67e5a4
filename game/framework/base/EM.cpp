#include "game/framework/base/EM.h"

#include <algorithm>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/base/Log.h"
#include "game/framework/base/Guid.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"

namespace duskvale {
namespace {

struct HandlerNode {
    std::string uuid;
    std::int32_t score;
    // Below 0: unlimited. Else the calls that are left.
    std::int32_t triggerTimes;
    EventCallback call;
    // Counts up over all registrations: the larger, the later.
    std::uint64_t number;
};
using Nodes = std::vector<std::shared_ptr<HandlerNode>>;

struct EventNode {
    Nodes listeners;
    // Dispatches of this event that are running, one inside the other.
    std::int32_t running = 0;
    // Added meanwhile.
    Nodes added;
};

struct Bus {
    std::unordered_map<std::string, EventNode> events;
    std::unordered_map<std::string, std::string> eventOfId;
    std::vector<std::string> needRemove;
    std::uint64_t registrations = 0;
};

// A running dispatch keeps its bus until it ends, even if the game ends meanwhile.
struct Shared {
    std::shared_ptr<Bus> bus = std::make_shared<Bus>();
};
PerGame<Shared> state;

void Sort(Nodes& nodes) {
    std::stable_sort(nodes.begin(), nodes.end(), [](const auto& a, const auto& b) { return a->score > b->score; });
}

// Of an event that is seldom sent, nobody else would.
void ForgetTheGone(EventNode& node) {
    std::erase_if(node.listeners, [](const auto& listener) {
        if (listener->call.IsAlive()) return false;
        state->bus->eventOfId.erase(listener->uuid);
        return true;
    });
}

std::string AddListener(const std::string& event, std::int32_t score, EventCallback call, std::int32_t times) {
    EventNode& node = state->bus->events[event];
    auto listener = std::make_shared<HandlerNode>(
        HandlerNode{NewGuid(), score, times, std::move(call), ++state->bus->registrations});
    state->bus->eventOfId[listener->uuid] = event;
    if (node.running > 0) {
        node.added.push_back(listener);
    } else {
        ForgetTheGone(node);
        node.listeners.push_back(listener);
        Sort(node.listeners);
    }
    return listener->uuid;
}

void RemoveFrom(Bus& from, const std::string& id) {
    auto known = from.eventOfId.find(id);
    if (known == from.eventOfId.end()) return;
    EventNode& node = from.events[known->second];
    if (node.running > 0) {
        from.needRemove.push_back(id);
        return;
    }
    auto hasId = [&id](const auto& listener) { return listener->uuid == id; };
    std::erase_if(node.added, hasId);
    std::erase_if(node.listeners, hasId);
    from.eventOfId.erase(known);
}

void Call(Bus& from, HandlerNode& listener, const std::string& event, const std::any& payload) {
    if (!listener.call.IsAlive()) {
        from.needRemove.push_back(listener.uuid);
        return;
    }
    bool isCounted = listener.triggerTimes >= 0;
    // A used-up listener that sends its own event must not be called again.
    if (isCounted && listener.triggerTimes == 0) return;
    if (isCounted) --listener.triggerTimes;
    try {
        listener.call(event, payload);
        if (isCounted && listener.triggerTimes == 0) from.needRemove.push_back(listener.uuid);
    } catch (...) {
        if (isCounted) ++listener.triggerTimes;
        engine::Log::Caught("事件调用出现异常");
    }
}

void Dispatch(const std::string& event, const std::any& payload) {
    std::shared_ptr<Bus> current = state->bus;
    auto found = current->events.find(event);
    if (found == current->events.end()) return;
    EventNode& node = found->second;
    ++node.running;
    for (const auto& listener : node.listeners) Call(*current, *listener, event, payload);
    if (--node.running > 0) return;

    for (const auto& listener : node.added) {
        engine::Log::Info("添加事件" + event + "到正式列表,uuid:" + listener->uuid);
        node.listeners.push_back(listener);
    }
    if (!node.added.empty()) Sort(node.listeners);
    node.added.clear();

    std::vector<std::string> removed = std::exchange(current->needRemove, {});
    for (const std::string& id : removed) RemoveFrom(*current, id);
}

}  // namespace

std::string EM::Add(const std::string& event, EventCallback callback) {
    return AddListener(event, 0, std::move(callback), -1);
}

std::string EM::Add(const std::string& event, std::int32_t score, EventCallback callback) {
    return AddListener(event, score, std::move(callback), -1);
}

std::string EM::AddOnce(const std::string& event, EventCallback callback) {
    return AddListener(event, 0, std::move(callback), 1);
}

std::string EM::AddOnce(const std::string& event, std::int32_t score, EventCallback callback) {
    return AddListener(event, score, std::move(callback), 1);
}

void EM::Remove(const std::string& id) {
    RemoveFrom(*state->bus, id);
}

void EM::Remove(const std::string& event, const EventCallback& callback) {
    auto found = state->bus->events.find(event);
    if (found == state->bus->events.end()) return;
    const HandlerNode* latest = nullptr;
    for (const Nodes* nodes : {&found->second.listeners, &found->second.added}) {
        for (const auto& listener : *nodes) {
            if (listener->call == callback && (!latest || listener->number > latest->number)) latest = listener.get();
        }
    }
    if (latest) RemoveFrom(*state->bus, std::string(latest->uuid));
}

void EM::Send(const std::string& event, std::any payload, bool now) {
    if (now) {
        Dispatch(event, payload);
    } else {
        FM::Nextframe([event, payload = std::move(payload)] { Dispatch(event, payload); });
    }
}

}  // namespace duskvale
