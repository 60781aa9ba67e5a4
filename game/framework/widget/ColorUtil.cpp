#include "game/framework/widget/ColorUtil.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <string>

#include "engine/base/Log.h"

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

}  // namespace duskvale
