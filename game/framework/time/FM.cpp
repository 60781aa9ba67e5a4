#include "game/framework/time/FM.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <utility>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/framework/base/Session.h"

namespace duskvale {
namespace {

using Callbacks = std::vector<Callback>;

struct State {
    // A cancelled entry is blanked, so that a running walk keeps its place.
    Callbacks updateList;
    Callbacks updateListAdded;

    // All that other threads touch.
    std::mutex nextLock;
    Callbacks nextList;
    Callbacks nextListAdded;
    bool isRunning = false;

    std::multimap<std::int64_t, FM::Timer> timers;
    // Set by Dispose alone.
    bool isClear = false;
};
PerGame<State> state;

void Call(const Callback& callback) {
    if (!state->isClear) engine::Log::Guard(callback);
}

bool Contains(const Callbacks& list, const Callback& callback) {
    return std::find(list.begin(), list.end(), callback) != list.end();
}

bool Blank(Callbacks& list, const Callback& callback) {
    auto found = std::find(list.begin(), list.end(), callback);
    if (found == list.end()) return false;
    *found = nullptr;
    return true;
}

void MoveTo(Callbacks& target, Callbacks& source) {
    target.insert(target.end(), std::make_move_iterator(source.begin()), std::make_move_iterator(source.end()));
    source.clear();
}

void RunPerFrame() {
    for (std::size_t i = 0; i < state->updateList.size();) {
        Callback callback = state->updateList[i];
        if (!callback.IsAlive()) {
            state->updateList.erase(state->updateList.begin() + static_cast<std::ptrdiff_t>(i));
            continue;
        }
        ++i;
        Call(callback);
    }
}

void RunNextFrame() {
    for (std::size_t i = 0;; ++i) {
        Callback callback;
        {
            std::lock_guard guard(state->nextLock);
            if (i >= state->nextList.size()) return;
            callback = state->nextList[i];
        }
        Call(callback);
    }
}

void RunTimers() {
    while (!state->timers.empty()) {
        auto first = state->timers.begin();
        if (!first->second->isDel && engine::Clock::MonotonicMs() < first->first) return;
        FM::Timer timer = first->second;
        // Taken out before the call, which may change the list at will.
        state->timers.erase(first);
        Call(timer->callback);
    }
}

}  // namespace

void FM::RegisterUpdate(const Callback& callback) {
    if (!callback || Contains(state->updateList, callback) || Contains(state->updateListAdded, callback)) return;
    std::lock_guard guard(state->nextLock);
    (state->isRunning ? state->updateListAdded : state->updateList).push_back(callback);
}

void FM::CancelUpdate(const Callback& callback) {
    if (callback && !Blank(state->updateList, callback)) Blank(state->updateListAdded, callback);
}

void FM::Nextframe(Callback callback) {
    std::lock_guard guard(state->nextLock);
    (state->isRunning ? state->nextListAdded : state->nextList).push_back(std::move(callback));
}

void FM::CancelNexframe(const Callback& callback) {
    std::lock_guard guard(state->nextLock);
    if (callback && !Blank(state->nextList, callback)) Blank(state->nextListAdded, callback);
}

FM::Timer FM::Delay(std::int32_t ms, Callback callback) {
    std::int64_t now = engine::Clock::MonotonicMs();
    auto timer = std::make_shared<TimeSp>(TimeSp{now, now + ms, std::move(callback)});
    state->timers.emplace(timer->end, timer);
    return timer;
}

void FM::DelDelay(const Timer& timer) {
    if (!timer) return;
    timer->callback = nullptr;
    timer->isDel = true;
}

void FM::Dispose() {
    state->isClear = true;
    // Destroyed once the lists are whole again and the lock is free: what a callback owns may queue something as it
    // goes.
    std::vector<Callbacks> dropped(4);
    const auto timers = std::exchange(state->timers, {});
    dropped[0].swap(state->updateList);
    dropped[1].swap(state->updateListAdded);
    const std::lock_guard guard(state->nextLock);
    dropped[2].swap(state->nextList);
    dropped[3].swap(state->nextListAdded);
}

void FM::Update() {
    {
        std::lock_guard guard(state->nextLock);
        state->isRunning = true;
    }
    RunPerFrame();
    RunNextFrame();
    Callbacks done;
    {
        std::lock_guard guard(state->nextLock);
        // Destroyed outside the lock: what a callback owns may queue something as it goes.
        done.swap(state->nextList);
        state->nextList.swap(state->nextListAdded);
        MoveTo(state->updateList, state->updateListAdded);
        state->isRunning = false;
    }
    done.clear();
    RunTimers();
}

}  // namespace duskvale
