#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"

namespace engine {

// The classes that templates may name. The engine's own stand in Components.cpp; each room of the game adds its
// own in one place, before it makes its first template.
class Components {
  public:
    using Maker = std::unique_ptr<Component> (*)();

    template <class T>
    static void Add(std::string name) {
        Add(std::move(name), []() -> std::unique_ptr<Component> { return std::make_unique<T>(); });
    }
    static void Add(std::string name, Maker maker);
    static std::unique_ptr<Component> Make(std::string_view name);  // none: no such class
};

}  // namespace engine
