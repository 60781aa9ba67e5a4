#pragma once
#include <memory>

#include "engine/draw/Renderer.h"

namespace engine::gl {

class Program;

// The way from the drawn scene to the screen: glow around what is brighter than white, white balance and exposure.
class Finish {
  public:
    static constexpr int levels = 3;  // of the glow: a quarter, an eighth and a sixteenth of the size

    Finish();
    ~Finish();

    // Drawing goes to the scene from now on. Only one that may glow keeps what is brighter than white.
    void Begin(int width, int height, bool glows);
    static constexpr int Calls(bool glows) { return glows ? 2 * levels : 1; }
    // Adds the glow, and draws the picture into the framebuffer at a place. Returns the number of draw calls.
    int Show(const Renderer::Post& post, unsigned framebuffer, int x, int y);
    Pixels Read();

  private:
    struct Target {
        unsigned framebuffer = 0, texture = 0, depth = 0;
        int width = 0, height = 0;
    };
    void Resize(Target& target, int width, int height, unsigned format, bool hasDepth = false);
    static void Free(Target& target);
    void Pass(const Program& program, const Target& from, unsigned framebuffer, int x, int y, int width, int height);
    void Compose(unsigned framebuffer, int x, int y);
    Target& scene() { return glows_ ? bright_ : plain_; }

    Target plain_, bright_, glow_[levels], read_;
    unsigned corner_ = 0, format_ = 0;
    std::unique_ptr<Program> select_, shrink_, spread_, copy_, grade_, glowing_;
    Renderer::Post post_;
    bool glows_ = false;
};

}  // namespace engine::gl
