#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/Geometry.h"

namespace duskvale {

// The curves along which effects fly.
class PathUtil {
  public:
    using Vec2 = engine::Vec2;
    using Path = std::vector<Vec2>;

    // The point at progress `t` on the curve from the first to the last point, drawn towards those between.
    static Vec2 CalculateCubicBezierPoint(float t, Vec2 p0, Vec2 p1, Vec2 p2);
    static Vec2 CalculateCubicBezierPoint(float t, Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3);
    // `step` points of it, without the start and with the end.
    static Path GetCubicBezierPath(std::int32_t step, Vec2 p0, Vec2 p1, Vec2 p2);
    static Path GetCubicBezierPath(std::int32_t step, Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3);

    // The point at progress t / d on the parabola of curvature `a` (below 0: an arch).
    static Vec2 MoveParabola(Vec2 start, Vec2 end, float t, float d, float a);
    static Path GetParabolaPath(std::int32_t step, Vec2 start, Vec2 end, float a);

    static Vec2 GetCirclePoint(Vec2 center, float radius, float degrees);
};

class MathUtil {
  public:
    static float GetDistance(engine::Vec2 start, engine::Vec2 end) { return (end - start).Length(); }
    // Degrees from -180 to 180; 0 points to the right, 90 up.
    static float GetAngle(engine::Vec2 start, engine::Vec2 end);
    // `point` turned about `center`, counter-clockwise.
    static engine::Vec2 GetPointByAngle(engine::Vec2 center, engine::Vec2 point, float degrees);
};

}  // namespace duskvale
