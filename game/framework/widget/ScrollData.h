#pragma once
#include <cstddef>
#include <memory>
#include <typeindex>
#include <utility>

namespace duskvale {

// One entry of a list: any object, or nothing, which screens use as a marker. Two are equal when they are the same
// object. A plain pointer must live as long as the list shows it.
class ScrollData {
  public:
    ScrollData() = default;
    ScrollData(std::nullptr_t) {}
    template <class T>
    ScrollData(std::shared_ptr<T> object)
        : object(std::const_pointer_cast<std::remove_const_t<T>>(object)), type(typeid(T)) {}
    template <class T>
    ScrollData(T* object) : ScrollData(std::shared_ptr<T>(std::shared_ptr<void>(), object)) {}
    // A copy of a plain value, such as a number or a text.
    template <class T>
    static ScrollData Of(T value) {
        return std::make_shared<T>(std::move(value));
    }

    // None when it is nothing, or of another type.
    template <class T>
    T* As() const {
        return type == typeid(T) ? static_cast<T*>(object.get()) : nullptr;
    }
    const void* Get() const { return object.get(); }
    explicit operator bool() const { return object != nullptr; }
    bool operator==(const ScrollData& other) const { return object == other.object; }

  private:
    std::shared_ptr<void> object;
    std::type_index type = typeid(void);
};

}  // namespace duskvale
