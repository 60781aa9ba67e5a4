#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Pixels from top to bottom, four bytes each (red, green, blue, alpha), as picture files hold them.
struct Pixels {
    int width = 0, height = 0;
    std::vector<uint8_t> rgba;
    bool weighted = false;

    // Weights the colours by their opacity, as textures hold them: so they blend and shrink without dark or bright
    // seams. Any thread may do it.
    void Weight();
    // Half as wide and high, each pixel the mean of four.
    Pixels Half() const;
    // Any size from a half to the whole; each pixel is the mean of what it covers.
    Pixels Reduced(int newWidth, int newHeight) const;
    const uint8_t* At(int x, int y) const { return &rgba[(static_cast<size_t>(y) * width + x) * 4]; }
};

// The game's own form, which is read some thirty times faster than a PNG of about the same size.
std::string PackPicture(const Pixels& pixels);
// PNG, JPEG or packed bytes; none when they can't be read. Any thread may call it.
std::optional<Pixels> DecodePicture(std::string_view bytes);
// False when the file can't be written.
bool SavePng(const Pixels& pixels, const std::string& path);

}  // namespace engine
