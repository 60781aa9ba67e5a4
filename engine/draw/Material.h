#pragma once
#include <map>
#include <memory>
#include <string>
#include <variant>

#include "engine/base/Geometry.h"
#include "engine/draw/Sprite.h"

namespace engine {

// How something is drawn: a shader by name and the values of its properties. Graphics without a material share one
// batch; each material in use costs a draw call, unless it equals its neighbour's.
struct Material {
    using Value = std::variant<float, Vec2, Color, SpritePtr, std::shared_ptr<Texture>>;

    std::string name;    // the path it was loaded from, such as "shaders/materials/Burning"
    std::string shader;  // a file of content/shaders, or "additive"
    std::map<std::string, Value, std::less<>> values;
};

using MaterialPtr = std::shared_ptr<Material>;

}  // namespace engine
