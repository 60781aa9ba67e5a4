#pragma once
#include <concepts>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/scene/Object.h"

namespace engine {

// What a template must have at this path below the object ("main/square"): the object there, or its component. Throws
// where it is missing, so that a slip in a template ends what needs it, and not the game.
template <class T = Object>
T& PartOf(const Object& object, std::string_view path) {
    Object* found = object.FindPath(path);
    if constexpr (std::same_as<T, Object>) {
        if (found) return *found;
    } else {
        if (T* part = found ? found->template Get<T>() : nullptr) return *part;
    }
    throw std::invalid_argument("\"" + object.name + "\" lacks the part \"" + std::string(path) + "\"");
}

}  // namespace engine
