#include "engine/draw/text/GlyphPages.h"

#include <cmath>

#include "engine/draw/gl/Context.h"

namespace engine {
namespace {

constexpr int pageSize = 1024;
constexpr int gap = 1;                  // so that a letter's edge does not show its neighbour
constexpr uint32_t framesToKeep = 120;  // a page unseen for so long may be used anew

}  // namespace

GlyphPages& GlyphPages::Get() {
    static GlyphPages pages;
    return pages;
}

const GlyphPages::Glyph& GlyphPages::Find(char32_t code, bool bold, float pixels, float outline) {
    if (context_ != gl::CurrentContext()) {
        pages_.clear();
        glyphs_.clear();
        context_ = gl::CurrentContext();
    }
    const auto quarters = static_cast<uint64_t>(std::lround(pixels * 4));
    const auto outlineQuarters = static_cast<uint64_t>(std::lround(outline * 4));
    const uint64_t key = (static_cast<uint64_t>(code) << 1 | (bold ? 1 : 0)) | quarters << 32 | outlineQuarters << 48;
    if (auto found = glyphs_.find(key); found != glyphs_.end()) {
        if (found->second.texture) pages_[static_cast<size_t>(found->second.page)].lastSeen = frame_;
        return found->second;
    }

    Fonts::Get().Draw(code, bold, static_cast<float>(quarters) / 4, static_cast<float>(outlineQuarters) / 4, bitmap_);
    Glyph glyph;
    if (bitmap_.width > 0 && bitmap_.width + gap < pageSize && bitmap_.height + gap < pageSize) {
        glyph.page = PageFor(bitmap_.width + gap, bitmap_.height + gap);
        Page& page = pages_[static_cast<size_t>(glyph.page)];
        page.lastSeen = frame_;
        page.texture->Write(page.x, page.y, bitmap_.width, bitmap_.height, bitmap_.cover.data());
        glyph.texture = page.texture.get();
        glyph.left = bitmap_.left;
        glyph.top = bitmap_.top;
        glyph.width = bitmap_.width;
        glyph.height = bitmap_.height;
        const float unit = 1.f / pageSize;
        glyph.uv = {static_cast<float>(page.x) * unit, static_cast<float>(page.y) * unit,
                    static_cast<float>(bitmap_.width) * unit, static_cast<float>(bitmap_.height) * unit};
        page.x += bitmap_.width + gap;
    }
    return glyphs_.insert_or_assign(key, glyph).first->second;
}

// Moves the page's free place to where so large a letter fits.
bool GlyphPages::Fit(Page& page, int width, int height) {
    if (page.x + width > pageSize) {
        page.y += page.rowHeight;
        page.x = page.rowHeight = 0;
    }
    if (page.y + height > pageSize) return false;
    page.rowHeight = std::max(page.rowHeight, height);
    return true;
}

int GlyphPages::PageFor(int width, int height) {
    // The last page that was begun takes letters until it is full.
    if (!pages_.empty() && Fit(pages_.back(), width, height)) return static_cast<int>(pages_.size()) - 1;
    for (size_t i = 0; i < pages_.size(); ++i) {
        Page& page = pages_[i];
        if (frame_ - page.lastSeen < framesToKeep) continue;
        std::erase_if(glyphs_, [i](const auto& entry) {
            return entry.second.texture && entry.second.page == static_cast<int>(i);
        });
        page.x = page.y = page.rowHeight = 0;
        const std::vector<uint8_t> empty(static_cast<size_t>(pageSize) * pageSize);
        page.texture->Write(0, 0, pageSize, pageSize, empty.data());
        Fit(page, width, height);
        // Last, as the page to fill; the others keep their numbers but for the one that changes places with it.
        const int last = static_cast<int>(pages_.size()) - 1;
        for (auto& entry : glyphs_)
            if (entry.second.page == last) entry.second.page = static_cast<int>(i);
        std::swap(page, pages_.back());
        return last;
    }
    pages_.push_back({std::make_unique<Texture>(pageSize, pageSize), frame_, 0, 0, 0});
    Fit(pages_.back(), width, height);
    return static_cast<int>(pages_.size()) - 1;
}

}  // namespace engine
