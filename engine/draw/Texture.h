#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Geometry.h"

namespace engine {

struct Pixels;

// Pixels that the renderer can draw. Without a renderer it has only its size and its rough shape. Main thread only.
class Texture {
  public:
    // The picture in shrinking sizes, weighted: what Shrink() makes of it on any thread.
    using Sizes = std::vector<Pixels>;
    static Sizes Shrink(Pixels pixels);

    explicit Texture(const Pixels& pixels);
    explicit Texture(const Sizes& sizes);
    // A large picture that is loaded when it is first shown.
    Texture(int width, int height, std::function<Sizes()> load);
    // Letters: one byte of cover each, to be filled by Write().
    Texture(int width, int height);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    // Replaces a part of a texture of letters.
    void Write(int x, int y, int width, int height, const uint8_t* cover);

    int width() const { return width_; }
    int height() const { return height_; }
    // Opacity from 0 to 1 around a point of the picture ((0,0) its upper left corner), to ask what a finger touched.
    float AlphaAt(Vec2 uv) const;
    unsigned name() const;  // of OpenGL; 0 without a renderer, or when it belonged to an earlier one
    // Lets the shaders' texture unit show it, or nothing.
    static void Bind(const Texture* texture, int unit);

  private:
    void Load() const;
    void Fill(const Sizes& sizes);

    int width_, height_;
    unsigned name_ = 0;
    int context_ = 0;                      // which renderer's life it belongs to
    std::vector<uint8_t> shape_;           // one byte of opacity for every 4 x 4 pixels
    mutable std::function<Sizes()> load_;  // none: there is nothing left to load
};

using TexturePtr = std::shared_ptr<Texture>;

}  // namespace engine
