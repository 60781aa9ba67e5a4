#pragma once
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>

#include "engine/base/Ref.h"

namespace duskvale {

// A member that lets its object be watched without being shared.
class Lifetime {
  public:
    Lifetime() = default;
    // A copied object lives its own life.
    Lifetime(const Lifetime&) : Lifetime() {}
    Lifetime& operator=(const Lifetime&) { return *this; }

    // Ends for all that watch it now, and begins anew.
    void Renew() { token = std::make_shared<char>(); }

  private:
    friend class WeakOwner;
    std::shared_ptr<const void> token = std::make_shared<char>();
};

// Watches whether an object still exists, for callbacks that must not outlive it. Made from a shared pointer, from
// the object's Lifetime, or from anything that the scene owns. The empty one watches nothing and always lives.
class WeakOwner {
  public:
    WeakOwner() = default;
    WeakOwner(const Lifetime& life) : shared(life.token), kind(Kind::Shared) {}
    template <class T>
    WeakOwner(const std::shared_ptr<T>& object) : shared(object), kind(Kind::Shared) {}
    template <class T>
    WeakOwner(const std::weak_ptr<T>& object) : shared(object), kind(Kind::Shared) {}
    WeakOwner(engine::Tracked* object) : tracked(object), kind(Kind::Tracked) {}
    template <class T>
    WeakOwner(const engine::Ref<T>& object) : WeakOwner(object.Get()) {}

    bool IsAlive() const {
        return kind == Kind::None || (kind == Kind::Shared ? !shared.expired() : static_cast<bool>(tracked));
    }
    // Keeps a shared owner while the result is held.
    std::shared_ptr<const void> Keep() const { return shared.lock(); }

  private:
    enum class Kind { None, Shared, Tracked };
    std::weak_ptr<const void> shared;
    engine::Ref<engine::Tracked> tracked;
    Kind kind = Kind::None;
};

// An operation that can be recognised again, so that it can be cancelled. Three ways to make one:
//   [] { ... }                              equal only to its own copies
//   {life, [this] { ... }}                  the same, and silent once `life` has ended
//   {this, "Refresh", [this] { ... }, life} equal to every callback of the same owner and name
// A lambda may leave out the arguments if it needs none.
template <class... Args>
class BasicCallback {
  public:
    BasicCallback() = default;
    BasicCallback(std::nullptr_t) {}

    template <class F>
    requires(!std::is_base_of_v<BasicCallback, std::remove_cvref_t<F>> &&
             (std::is_invocable_v<F&, Args...> || std::is_invocable_v<F&>)) BasicCallback(F&& call)
        : content(Make(nullptr, {}, std::forward<F>(call), {})) {}

    template <class F>
    BasicCallback(WeakOwner life, F&& call) : content(Make(nullptr, {}, std::forward<F>(call), std::move(life))) {}

    template <class F>
    BasicCallback(const void* owner, std::string name, F&& call, WeakOwner life = {})
        : content(Make(owner, std::move(name), std::forward<F>(call), std::move(life))) {}

    explicit operator bool() const { return content != nullptr; }

    // False once the owner that it depends on is gone.
    bool IsAlive() const { return content && content->life.IsAlive(); }

    void operator()(Args... args) const {
        // The owner and the operation stay for the call, even if the callback is removed by it.
        std::shared_ptr<const Content> kept = content;
        if (!IsAlive()) return;
        std::shared_ptr<const void> owner = kept->life.Keep();
        kept->call(args...);
    }

    friend bool operator==(const BasicCallback& a, const BasicCallback& b) {
        if (a.content == b.content) return true;
        return a.content && b.content && a.content->owner && a.content->owner == b.content->owner &&
               a.content->name == b.content->name;
    }

  private:
    struct Content {
        const void* owner;
        std::string name;
        std::function<void(Args...)> call;
        WeakOwner life;
    };

    template <class F>
    static std::shared_ptr<const Content> Make(const void* owner, std::string name, F&& call, WeakOwner life) {
        std::function<void(Args...)> function;
        if constexpr (std::is_invocable_v<F&, Args...>) {
            function = std::forward<F>(call);
        } else {
            function = [call = std::forward<F>(call)](Args...) mutable { call(); };
        }
        return std::make_shared<const Content>(Content{owner, std::move(name), std::move(function), std::move(life)});
    }

    std::shared_ptr<const Content> content;
};

using Callback = BasicCallback<>;

}  // namespace duskvale
