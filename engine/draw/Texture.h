#pragma once
#include <cstdint>
#include <functional>
#include <future>
#include <memory>
#include <vector>

#include "engine/base/Geometry.h"

namespace engine {

struct Pixels;
struct Sprite;

// Pixels that the renderer can draw. Without a renderer it has only its size and its rough shape. Main thread only,
// where nothing else is said.
class Texture {
  public:
    // The picture in shrinking sizes, weighted: what Shrink() makes of it on any thread. The first has this share of
    // its width and height, at least a half.
    using Sizes = std::vector<Pixels>;
    static Sizes Shrink(Pixels pixels, float share = 1);

    explicit Texture(const Pixels& pixels);
    // Pictures of a bundle. They take memory only while the screen shows them, and no more pixels than it has.
    struct Source {
        int width, height;                       // of the whole picture
        float detail;                            // pixels for one canvas unit
        std::function<Sizes(float share)> load;  // any thread

        float Share() const;  // that is enough for the screen; any thread
    };
    Texture(Source source, const Sizes& loaded);  // nothing loaded yet: it is when first shown
    // Letters: one byte of cover each, to be filled by Write().
    Texture(int width, int height);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    // Replaces a part of a texture of letters.
    void Write(int x, int y, int width, int height, const uint8_t* cover);

    // Begins to load it beside the game, so that whoever shows it soon need not wait.
    void Prepare();
    const Source& source() const { return source_; }  // its `load` is none for what can't be loaded again

    int width() const { return width_; }
    int height() const { return height_; }
    // Opacity from 0 to 1 around a point of the picture ((0,0) its upper left corner), to ask what a finger touched.
    float AlphaAt(Vec2 uv) const;
    unsigned name() const;  // of OpenGL; 0 without a renderer, or when it belonged to an earlier one
    // Lets the shaders' texture unit show it, or nothing.
    static void Bind(const Texture* texture, int unit);

    // A sprite will be shown so many pixels wide, which is a part of the picture and has a natural width in canvas
    // units. A large one must not look soft.
    void ShowAt(float part, float units, float screenPixels) const;

    // Before each frame that is drawn: what was not shown for a while, or no longer suits the screen, leaves the
    // memory.
    static void NextFrame(double time, float pixelsPerUnit);
    static size_t BytesHeld();  // by the driver, for all textures

  private:
    float WantedShare() const;
    void Refit();
    void Load() const;
    void Fill(const Sizes& sizes);
    void Release();

    int width_, height_;
    unsigned name_ = 0;
    int context_ = 0;             // which renderer's life it belongs to
    size_t bytes_ = 0;            // that the driver holds
    std::vector<uint8_t> shape_;  // one byte of opacity for every 4 x 4 pixels
    Source source_{};
    int loadedWidth_ = 0;
    std::future<Sizes> next_;  // what comes in place of what is shown, if anything is, so that no frame waits for it
    mutable double lastLarge_ = -1e9;  // when a sprite of it was last shown enlarged
    mutable double lastShown_ = 0;     // in seconds of the engine
};

using TexturePtr = std::shared_ptr<Texture>;

// The same for a place within a sprite, from (0,0) at its lower left to (1,1). What has no texture is opaque.
float AlphaAt(const Sprite& sprite, Vec2 place);

}  // namespace engine
