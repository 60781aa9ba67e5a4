#include "game/framework/save/PathUtil.h"

#include <cmath>
#include <numbers>

namespace duskvale {
namespace {

using engine::Vec2;

template <class Curve>
PathUtil::Path Sample(std::int32_t step, Curve pointAt) {
    PathUtil::Path path;
    for (std::int32_t i = 1; i <= step; ++i) path.push_back(pointAt(i));
    return path;
}

float Radians(float degrees) {
    return degrees * std::numbers::pi_v<float> / 180;
}

}  // namespace

Vec2 PathUtil::CalculateCubicBezierPoint(float t, Vec2 p0, Vec2 p1, Vec2 p2) {
    float u = 1 - t;
    return p0 * (u * u) + p1 * (2 * t * u) + p2 * (t * t);
}

Vec2 PathUtil::CalculateCubicBezierPoint(float t, Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3) {
    float u = 1 - t;
    return p0 * (u * u * u) + p1 * (3 * t * u * u) + p2 * (3 * t * t * u) + p3 * (t * t * t);
}

PathUtil::Path PathUtil::GetCubicBezierPath(std::int32_t step, Vec2 p0, Vec2 p1, Vec2 p2) {
    return Sample(step, [=](std::int32_t i) {
        return CalculateCubicBezierPoint(static_cast<float>(i) / static_cast<float>(step), p0, p1, p2);
    });
}

PathUtil::Path PathUtil::GetCubicBezierPath(std::int32_t step, Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3) {
    return Sample(step, [=](std::int32_t i) {
        return CalculateCubicBezierPoint(static_cast<float>(i) / static_cast<float>(step), p0, p1, p2, p3);
    });
}

Vec2 PathUtil::MoveParabola(Vec2 start, Vec2 end, float t, float d, float a) {
    Vec2 way = end - start;
    float progress = t / d;
    if (way.x == 0) return start + way * progress;
    float x = way.x * progress;
    float slope = (way.y - a * way.x * way.x) / way.x;
    return start + Vec2{x, a * x * x + slope * x};
}

PathUtil::Path PathUtil::GetParabolaPath(std::int32_t step, Vec2 start, Vec2 end, float a) {
    return Sample(step, [=](std::int32_t i) {
        return MoveParabola(start, end, static_cast<float>(i), static_cast<float>(step), a);
    });
}

Vec2 PathUtil::GetCirclePoint(Vec2 center, float radius, float degrees) {
    return center + Vec2{std::cos(Radians(degrees)), std::sin(Radians(degrees))} * radius;
}

float MathUtil::GetAngle(Vec2 start, Vec2 end) {
    double radians = std::atan2(static_cast<double>(end.y - start.y), static_cast<double>(end.x - start.x));
    return static_cast<float>(radians * 180 / std::numbers::pi);
}

Vec2 MathUtil::GetPointByAngle(Vec2 center, Vec2 point, float degrees) {
    Vec2 arm = point - center;
    float cosine = std::cos(Radians(degrees));
    float sine = std::sin(Radians(degrees));
    return center + Vec2{cosine * arm.x - sine * arm.y, cosine * arm.y + sine * arm.x};
}

}  // namespace duskvale
