#pragma once
#include <concepts>
#include <cstddef>
#include <cstdint>

namespace engine {

// The base of everything that the scene owns and others may point at. A Ref to it reads as none once it is
// destroyed, or once ExpireHandles() has given it a new identity (a pooled object that was returned).
class Tracked {
  public:
    Tracked();
    virtual ~Tracked();
    Tracked(const Tracked&) = delete;
    Tracked& operator=(const Tracked&) = delete;

    void ExpireHandles();

  protected:
    // From now on every handle reads as none, also those made later.
    void Retire();
    bool IsRetired() const { return generation_ == 0; }

  private:
    template <class T>
    friend class Ref;
    static Tracked* Find(uint32_t slot, uint32_t generation);

    uint32_t slot_;
    uint32_t generation_;
};

// A checked handle: small, copyable, owning nothing.
template <class T>
class Ref {
  public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) {
        if (target) {
            slot_ = target->slot_;
            generation_ = target->generation_;
        }
    }
    Ref(T& target) : Ref(&target) {}
    template <class U>
    requires std::derived_from<U, T> Ref(const Ref<U>& other) : slot_(other.slot_), generation_(other.generation_) {}

    T* Get() const { return static_cast<T*>(Tracked::Find(slot_, generation_)); }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Tracked::Find(slot_, generation_) != nullptr; }
    bool operator==(const Ref& other) const {
        return Tracked::Find(slot_, generation_) == Tracked::Find(other.slot_, other.generation_);
    }

  private:
    template <class U>
    friend class Ref;

    uint32_t slot_ = 0;
    uint32_t generation_ = 0;  // 0 belongs to nobody
};

}  // namespace engine
