#pragma once
#include <memory>
#include <string>

#include "engine/base/Geometry.h"

namespace engine {

class Texture;

// A named picture cut from an atlas texture. Sprites are shared and never change.
struct Sprite {
    std::string name;
    std::shared_ptr<Texture> texture;
    Rect uv;    // its part of the texture, from 0 to 1, y downwards as in the picture file
    Vec2 size;  // its natural size in canvas units
    Vec2 pivot{0.5f, 0.5f};
    // Nine-slice borders in canvas units: what stretching leaves alone.
    float left = 0, top = 0, right = 0, bottom = 0;
    // The part that hides what lies behind, within the whole picture from (0,0) at its lower left to (1,1).
    Rect solid;
};

using SpritePtr = std::shared_ptr<const Sprite>;

}  // namespace engine
