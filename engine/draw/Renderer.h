#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"

namespace engine {

class DrawList;

// Pixels from top to bottom, four bytes each (red, green, blue, alpha).
struct Pixels {
    int width = 0, height = 0;
    std::vector<uint8_t> rgba;
};

// Draws a frame's list. The one backend speaks OpenGL ES 3; without drawing there is no renderer at all.
class Renderer {
  public:
    struct Post {  // the picture as a whole
        bool bloom = true;
        float bloomStrength = 0.6f;
        float temperature = 0;  // -100 cold, 100 warm; 0 leaves the colours alone
        float exposure = 0;     // in stops
    };
    struct Counts {
        int drawCalls = 0, vertices = 0;
    };

    virtual ~Renderer() = default;
    virtual void Draw(const DrawList& list, Vec2 canvas, int pixelWidth, int pixelHeight) = 0;
    virtual Pixels ReadPicture() = 0;
    Post post;
    Counts lastFrame;
};

}  // namespace engine
