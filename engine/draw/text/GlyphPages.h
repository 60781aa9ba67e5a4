#pragma once
#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/draw/Texture.h"
#include "engine/draw/text/Fonts.h"

namespace engine {

// Drawn letters in shared textures. A page that has not been seen for a while makes room for new letters; one that
// this frame shows is never touched, so that no text on the screen can lose its letters.
class GlyphPages {
  public:
    static GlyphPages& Get();

    struct Glyph {
        const Texture* texture = nullptr;              // none: nothing to see, such as a space
        int left = 0, top = 0, width = 0, height = 0;  // in pixels, as in Fonts::Bitmap
        Rect uv;
        int page = 0;
    };
    // Valid until the next call.
    const Glyph& Find(char32_t code, bool bold, float pixels, float outline);
    void NextFrame() { ++frame_; }

    size_t pageCount() const { return pages_.size(); }

  private:
    struct Page {
        std::unique_ptr<Texture> texture;
        uint32_t lastSeen = 0;
        int x = 0, y = 0, rowHeight = 0;  // letters stand in rows
    };
    bool Fit(Page& page, int width, int height);
    int PageFor(int width, int height);

    std::vector<Page> pages_;
    std::unordered_map<uint64_t, Glyph> glyphs_;
    Fonts::Bitmap bitmap_;
    uint32_t frame_ = 0;
    int context_ = 0;
};

}  // namespace engine
