#pragma once
#include <memory>

#include "engine/draw/Renderer.h"

namespace engine::gl {

class Program;

// The way from the drawn scene to the screen: glow around what is brighter than white, white balance and exposure.
// Mostly there is nothing of that to do: then the scene is drawn right onto the screen, as copying it costs a phone as
// much as drawing it.
class Finish {
  public:
    static constexpr int levels = 3;  // of the glow: a quarter, an eighth and a sixteenth of the size

    // Without a window the screen is a texture, so that its picture can be read.
    explicit Finish(bool hasWindow);
    ~Finish();

    struct Place {  // of the picture on the screen
        int x, y, width, height;
    };
    // Drawing goes to the scene from now on. Only one that may glow keeps what is brighter than white.
    void Begin(const Renderer::Post& post, int screenWidth, int screenHeight, const Place& place, bool glows);
    static constexpr int Calls(bool glows) { return glows ? 2 * levels : 1; }
    // Sees to it that all is on the screen. Returns the number of draw calls.
    int Show();
    Pixels Read();  // only without a window

  private:
    struct Target {
        unsigned framebuffer = 0, texture = 0, depth = 0;
        int width = 0, height = 0;
        unsigned format = 0;
    };
    static void Resize(Target& target, int width, int height, unsigned format, bool hasDepth = false);
    static void Free(Target& target);
    void Pass(const Program& program, const Target& from, unsigned framebuffer, const Place& place);
    void Compose();

    const bool hasWindow_;
    Target screen_;                // with a window only its framebuffer is used, which is 0
    Target scene_, glow_[levels];  // needed for what is not drawn right onto the screen
    unsigned corner_ = 0, brightFormat_ = 0;
    std::unique_ptr<Program> select_, shrink_, spread_, grade_, glowing_;
    Renderer::Post post_;
    Place place_{};
    bool glows_ = false, isDirect_ = true;
};

}  // namespace engine::gl
