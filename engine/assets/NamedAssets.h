#pragma once
#include <string_view>

#include "engine/draw/Material.h"

namespace engine {

// What a template may name that lies outside of it.
class NamedAssets {
  public:
    virtual ~NamedAssets() = default;
    virtual SpritePtr FindSprite(std::string_view name) = 0;      // none: no such sprite
    virtual MaterialPtr FindMaterial(std::string_view path) = 0;  // shared by all who name it
    virtual SpritePtr MissingSprite() = 0;                        // shown, very visibly, in place of an unknown one
};

}  // namespace engine
