#include "game/framework/time/FM.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"

namespace duskvale {
namespace {

using Callbacks = std::vector<Callback>;

// A cancelled entry is blanked, so that a running walk keeps its place.
Callbacks updateList;
Callbacks updateListAdded;

// The only state that other threads touch.
std::mutex nextLock;
Callbacks nextList;
Callbacks nextListAdded;
bool isRunning = false;

std::multimap<std::int64_t, FM::Timer> timers;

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
    for (std::size_t i = 0; i < updateList.size();) {
        Callback callback = updateList[i];
        if (!callback.IsAlive()) {
            updateList.erase(updateList.begin() + static_cast<std::ptrdiff_t>(i));
            continue;
        }
        ++i;
        engine::Log::Guard(callback);
    }
}

void RunNextFrame() {
    for (std::size_t i = 0;; ++i) {
        Callback callback;
        {
            std::lock_guard guard(nextLock);
            if (i >= nextList.size()) return;
            callback = nextList[i];
        }
        engine::Log::Guard(callback);
    }
}

void RunTimers() {
    while (!timers.empty()) {
        auto first = timers.begin();
        if (!first->second->isDel && engine::Clock::MonotonicMs() < first->first) return;
        FM::Timer timer = first->second;
        // Taken out before the call, which may change the list at will.
        timers.erase(first);
        engine::Log::Guard(timer->callback);
    }
}

}  // namespace

void FM::RegisterUpdate(const Callback& callback) {
    if (!callback || Contains(updateList, callback) || Contains(updateListAdded, callback)) return;
    std::lock_guard guard(nextLock);
    (isRunning ? updateListAdded : updateList).push_back(callback);
}

void FM::CancelUpdate(const Callback& callback) {
    if (callback && !Blank(updateList, callback)) Blank(updateListAdded, callback);
}

void FM::Nextframe(Callback callback) {
    std::lock_guard guard(nextLock);
    (isRunning ? nextListAdded : nextList).push_back(std::move(callback));
}

void FM::CancelNexframe(const Callback& callback) {
    std::lock_guard guard(nextLock);
    if (callback && !Blank(nextList, callback)) Blank(nextListAdded, callback);
}

FM::Timer FM::Delay(std::int32_t ms, Callback callback) {
    std::int64_t now = engine::Clock::MonotonicMs();
    auto timer = std::make_shared<TimeSp>(TimeSp{now, now + ms, std::move(callback)});
    timers.emplace(timer->end, timer);
    return timer;
}

void FM::DelDelay(const Timer& timer) {
    if (!timer) return;
    timer->callback = nullptr;
    timer->isDel = true;
}

void FM::Update() {
    {
        std::lock_guard guard(nextLock);
        isRunning = true;
    }
    RunPerFrame();
    RunNextFrame();
    Callbacks done;
    {
        std::lock_guard guard(nextLock);
        // Destroyed outside the lock: what a callback owns may queue something as it goes.
        done.swap(nextList);
        nextList.swap(nextListAdded);
        MoveTo(updateList, updateListAdded);
        isRunning = false;
    }
    done.clear();
    RunTimers();
}

void FM::Reset() {
    Callbacks next, nextAdded;
    {
        std::lock_guard guard(nextLock);
        next.swap(nextList);
        nextAdded.swap(nextListAdded);
    }
    Callbacks(std::move(updateList)).clear();
    Callbacks(std::move(updateListAdded)).clear();
    decltype(timers)(std::move(timers)).clear();
}

}  // namespace duskvale
