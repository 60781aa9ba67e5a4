#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace duskvale::pack {

// Red, green, blue and alpha bytes, from the top left, not multiplied by alpha.
struct Picture {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;

    Picture() = default;
    Picture(int w, int h) : width(w), height(h), pixels(static_cast<size_t>(w) * static_cast<size_t>(h) * 4) {}
    uint8_t* at(int x, int y) {
        return &pixels[(static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)) * 4];
    }
    const uint8_t* at(int x, int y) const { return const_cast<Picture*>(this)->at(x, y); }

    // Copies `other` here and repeats its outermost pixels once around it, so that smoothing takes in no neighbour.
    void Paste(const Picture& other, int x, int y);

    std::string ToBytes() const;  // for the store
    static Picture FromBytes(std::string_view bytes);
    std::string ToPage() const;  // as the game loads it
};

// Draws SVG elements on a canvas of w x h units at `scale` pixels a unit. Throws std::runtime_error for malformed SVG.
Picture DrawSvg(const std::string& elements, double w, double h, double scale);

}  // namespace duskvale::pack
