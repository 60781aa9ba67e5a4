#include "engine/base/Geometry.h"

namespace engine {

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
