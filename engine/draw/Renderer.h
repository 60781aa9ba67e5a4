#pragma once
#include <memory>
#include <string>

#include "engine/base/Geometry.h"
#include "engine/draw/Picture.h"

namespace engine {

class DrawList;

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
        bool isCopied = false;  // for glow and colours, which costs as much as filling the screen once more
    };

    virtual ~Renderer() = default;
    virtual void Draw(const DrawList& list, Vec2 canvas, int pixelWidth, int pixelHeight) = 0;
    // The last frame; empty where there is a window, which has it.
    virtual Pixels ReadPicture() = 0;
    Post post;
    Counts lastFrame;
};

// Needs a current OpenGL ES 3 context. Shaders of materials are files of `shaderFolder`.
std::unique_ptr<Renderer> MakeRenderer(const std::string& shaderFolder, bool hasWindow);

}  // namespace engine
