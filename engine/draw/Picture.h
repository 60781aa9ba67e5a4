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
    const uint8_t* At(int x, int y) const { return &rgba[(static_cast<size_t>(y) * width + x) * 4]; }
};

// PNG or JPEG bytes; none when they can't be read. Any thread may call it.
std::optional<Pixels> DecodePicture(std::string_view bytes);
// False when the file can't be written.
bool SavePng(const Pixels& pixels, const std::string& path);

}  // namespace engine
