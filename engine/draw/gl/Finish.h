#pragma once
#include <memory>

#include "engine/draw/Renderer.h"

namespace engine::gl {

class Program;

// The way from the drawn scene to the screen: glow around what is brighter than white, white balance and exposure.
// The scene keeps more than eight bits a channel, so that it can be brighter than white.
class Finish {
  public:
    Finish();
    ~Finish();

    // Drawing goes to the scene from now on.
    void Begin(int width, int height);
    // Adds the glow, and draws the picture into the framebuffer at a place. Returns the number of draw calls.
    int Show(const Renderer::Post& post, bool mayGlow, unsigned framebuffer, int x, int y);
    Pixels Read();

  private:
    struct Target {
        unsigned framebuffer = 0, texture = 0;
        int width = 0, height = 0;
    };
    void Resize(Target& target, int width, int height, unsigned format);
    void Pass(const Program& program, const Target& from, unsigned framebuffer, int x, int y, int width, int height);
    int Compose(unsigned framebuffer, int x, int y);

    static constexpr int levels = 3;  // a quarter, an eighth and a sixteenth of the size
    Target scene_, glow_[levels], read_;
    unsigned corner_ = 0, format_ = 0;
    std::unique_ptr<Program> bright_, shrink_, spread_, copy_, grade_, add_;
    Renderer::Post post_;
    bool glows_ = false;
};

}  // namespace engine::gl
