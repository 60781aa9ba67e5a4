#pragma once
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/base/Clock.h"
#include "game/framework/time/FM.h"

namespace duskvale {

// Keeps objects by name until somebody takes them out, or until they have waited too long.
template <class T>
class Cache {
  public:
    using Ptr = std::shared_ptr<T>;

    // With `isCreate` an empty name gives a new object. Objects wait for `cacheTime` seconds, 0: for ever. `destroy`
    // gets those that expire or are removed, in the next frame.
    explicit Cache(bool isCreate = false, int cacheTime = 0, std::function<void(const Ptr&)> destroy = {})
        : isCreate(isCreate), cacheMs(std::int64_t{cacheTime} * 1000), destroy(std::move(destroy)) {
        LookLater();
    }

    void Add(Ptr object, const std::string& name) {
        caches[name].push_back({std::move(object), engine::Clock::MonotonicMs() + cacheMs});
    }
    // The one that has waited longest.
    Ptr Get(const std::string& name) {
        const auto found = caches.find(name);
        if (found == caches.end() || found->second.empty()) return isCreate ? std::make_shared<T>() : nullptr;
        Ptr object = std::move(found->second.front().cache);
        found->second.pop_front();
        return object;
    }
    int GetCount(const std::string& name) const {
        const auto found = caches.find(name);
        return found == caches.end() ? 0 : static_cast<int>(found->second.size());
    }
    void RemoveCache(const Ptr& object) {
        Drop([&object](const CacheTempData& entry) { return entry.cache == object; });
    }

  private:
    struct CacheTempData {
        Ptr cache;
        std::int64_t delTime;
    };

    void LookLater() {
        constexpr int lookMs = 5000;
        if (cacheMs > 0) FM::Delay(lookMs, {life, [this] { CheckDel(); }});
    }
    void CheckDel() {
        const std::int64_t now = engine::Clock::MonotonicMs();
        Drop([now](const CacheTempData& entry) { return entry.delTime < now; });
        LookLater();
    }
    template <class Filter>
    void Drop(Filter filter) {
        for (auto& [name, entries] : caches) {
            std::erase_if(entries, [&](const CacheTempData& entry) {
                if (!filter(entry)) return false;
                if (destroy) FM::Nextframe([destroy = destroy, object = entry.cache] { destroy(object); });
                return true;
            });
        }
    }

    bool isCreate;
    std::int64_t cacheMs;
    std::function<void(const Ptr&)> destroy;
    std::map<std::string, std::deque<CacheTempData>> caches;
    Lifetime life;
};

}  // namespace duskvale
