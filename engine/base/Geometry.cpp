#include "engine/base/Geometry.h"

#include <charconv>
#include <utility>

namespace engine {

std::optional<Color> ParseColor(std::string_view text) {
    static constexpr std::pair<std::string_view, std::string_view> names[] = {
        {"white", "#ffffff"},  {"black", "#000000"}, {"red", "#ff0000"},     {"green", "#008000"},
        {"blue", "#0000ff"},   {"lime", "#00ff00"},  {"yellow", "#ffff00"},  {"orange", "#ffa500"},
        {"purple", "#800080"}, {"cyan", "#00ffff"},  {"magenta", "#ff00ff"}, {"grey", "#808080"},
        {"gray", "#808080"}};
    for (const auto& [name, value] : names)
        if (text == name) text = value;
    if (!text.starts_with('#')) return std::nullopt;
    text.remove_prefix(1);
    const size_t digits = text.size() == 3 ? 1 : 2;
    if (text.size() != 3 && text.size() != 6 && text.size() != 8) return std::nullopt;
    float channels[4] = {1, 1, 1, 1};
    for (size_t i = 0; i * digits < text.size(); ++i) {
        unsigned value = 0;
        const char* end = text.data() + (i + 1) * digits;
        auto [stop, error] = std::from_chars(end - digits, end, value, 16);
        if (error != std::errc() || stop != end) return std::nullopt;
        channels[i] = static_cast<float>(value) / (digits == 1 ? 15.0f : 255.0f);
    }
    return Color{channels[0], channels[1], channels[2], channels[3]};
}

Transform2D Transform2D::operator*(const Transform2D& in) const {
    const Vec2 origin = Apply({in.tx, in.ty});
    return {a * in.a + c * in.b, b * in.a + d * in.b, a * in.c + c * in.d, b * in.c + d * in.d, origin.x, origin.y};
}

Transform2D Transform2D::Inverse() const {
    const float det = a * d - b * c;
    if (det == 0) return {0, 0, 0, 0, 0, 0};  // something scaled to nothing: every point falls on its origin
    const float f = 1 / det;
    return {d * f, -b * f, -c * f, a * f, (c * ty - d * tx) * f, (b * tx - a * ty) * f};
}

Transform2D Transform2D::Make(Vec2 position, float degrees, Vec2 scale) {
    if (degrees == 0) return {scale.x, 0, 0, scale.y, position.x, position.y};
    const float angle = degrees * 0.017453292519943295f;
    const float s = std::sin(angle), co = std::cos(angle);
    return {co * scale.x, s * scale.x, -s * scale.y, co * scale.y, position.x, position.y};
}

}  // namespace engine
