#include "game/framework/widget/ColorUtil.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <string>

#include "engine/base/Log.h"
#include "engine/draw/Picture.h"

namespace duskvale {

engine::Color ColorUtil::FormString(std::string_view code) {
    if (code.starts_with('#')) code.remove_prefix(1);
    if (code.empty()) return {0, 0, 0, 0};
    float channels[4] = {0, 0, 0, 1};
    bool isValid = code.size() == 6 || code.size() == 8;
    for (std::size_t i = 0; isValid && i < code.size() / 2; ++i) {
        unsigned value = 0;
        const char* end = code.data() + 2 * i + 2;
        isValid = std::from_chars(end - 2, end, value, 16).ptr == end;
        channels[i] = static_cast<float>(value) / 256;
    }
    if (!isValid) {
        engine::Log::Error("error color code:" + std::string(code));
        return {0, 0, 0, 0};
    }
    return {channels[0], channels[1], channels[2], channels[3]};
}

HsvColor ColorUtil::RGBToHSV(engine::Color color) {
    float high = std::max({color.r, color.g, color.b});
    float range = high - std::min({color.r, color.g, color.b});
    HsvColor result{0, high == 0 ? 0 : range / high, high, color.a};
    if (range == 0) return result;
    float sixth = high == color.r   ? (color.g - color.b) / range
                  : high == color.g ? (color.b - color.r) / range + 2
                                    : (color.r - color.g) / range + 4;
    result.h = (sixth < 0 ? sixth + 6 : sixth) / 6;
    return result;
}

engine::Color ColorUtil::HSVToRGB(HsvColor color) {
    // Each channel falls off from `v` with its distance, on the colour wheel, from its own pure hue.
    auto channel = [color](float offset) {
        float place = std::fmod(offset + color.h * 6, 6.0f);
        return color.v - color.v * color.s * std::clamp(std::min(place, 4 - place), 0.0f, 1.0f);
    };
    return {channel(5), channel(3), channel(1), color.a};
}

namespace {

// How much a corner of the noise's grid lifts a point: it slopes in one of eight directions that its place decides.
float Lift(int cornerX, int cornerY, float x, float y) {
    std::uint32_t hash =
        static_cast<std::uint32_t>(cornerX) * 374761393u + static_cast<std::uint32_t>(cornerY) * 668265263u;
    hash = (hash ^ (hash >> 13)) * 1274126177u;
    const float angle = static_cast<float>((hash >> 16) % 8) * std::numbers::pi_v<float> / 4;
    return std::cos(angle) * (x - static_cast<float>(cornerX)) + std::sin(angle) * (y - static_cast<float>(cornerY));
}

// Perlin noise, from 0 to 1.
float Noise(float x, float y) {
    const int left = static_cast<int>(x), top = static_cast<int>(y);
    const auto smooth = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
    const float across = smooth(x - static_cast<float>(left)), down = smooth(y - static_cast<float>(top));
    const float above = std::lerp(Lift(left, top, x, y), Lift(left + 1, top, x, y), across);
    const float below = std::lerp(Lift(left, top + 1, x, y), Lift(left + 1, top + 1, x, y), across);
    return std::clamp(0.5f + std::lerp(above, below, down) * 0.7f, 0.0f, 1.0f);
}

}  // namespace

engine::TexturePtr ColorUtil::RandomTexture(int width, int height) {
    constexpr float clouds = 20;
    engine::Pixels pixels{width, height, {}};
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const float grey = Noise(clouds * static_cast<float>(x) / static_cast<float>(width),
                                     clouds * static_cast<float>(y) / static_cast<float>(height));
            const auto level = static_cast<std::uint8_t>(std::lround(grey * 255));
            pixels.rgba.insert(pixels.rgba.end(), {level, level, level, 255});
        }
    }
    return std::make_shared<engine::Texture>(pixels);
}

}  // namespace duskvale
