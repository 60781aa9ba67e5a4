#include <algorithm>
#include <cmath>

#include "engine/draw/DrawList.h"

namespace engine {
namespace {

// Points on the screen, evenly spread, at which everything is counted.
struct Samples {
    static constexpr float distance = 4;            // canvas units
    static constexpr float inX = .43f, inY = .57f;  // of that, so that hardly any lies on an edge
    Vec2 canvas;
    int columns = static_cast<int>(canvas.x / distance), rows = static_cast<int>(canvas.y / distance);

    // Calls `visit` with the index and the place of each point within the bounds.
    template <class F>
    void Each(const Rect& bounds, F&& visit) const {
        const auto first = [](float from, float size, float inCell) {
            return std::max(0, static_cast<int>(std::ceil((from + size / 2) / distance - inCell)));
        };
        const int left = first(bounds.x, canvas.x, inX);
        const int right = std::min(columns, first(bounds.x + bounds.width, canvas.x, inX));
        const int top = std::min(rows, first(bounds.y + bounds.height, canvas.y, inY));
        for (int row = first(bounds.y, canvas.y, inY); row < top; ++row)
            for (int column = left; column < right; ++column)
                visit(static_cast<size_t>(row) * columns + column,
                      Vec2{(static_cast<float>(column) + inX) * distance - canvas.x / 2,
                           (static_cast<float>(row) + inY) * distance - canvas.y / 2});
    }
};

bool Covers(const Vertex& a, const Vertex& b, const Vertex& c, Vec2 point) {
    const auto side = [&](const Vertex& from, const Vertex& to) {
        return (to.x - from.x) * (point.y - from.y) - (to.y - from.y) * (point.x - from.x);
    };
    const float one = side(a, b), two = side(b, c), three = side(c, a);
    return (one >= 0 && two >= 0 && three >= 0) || (one <= 0 && two <= 0 && three <= 0);
}

}  // namespace

float DrawList::Fill() const {
    const Samples samples{canvas};
    const size_t count = static_cast<size_t>(samples.columns) * samples.rows;
    std::vector<size_t> hidden(count);  // as many of the first items can't be seen there
    for (size_t i = 0; i < sorted.size(); ++i)
        samples.Each(items[sorted[i]].solid, [&](size_t sample, Vec2) { hidden[sample] = i; });

    size_t coloured = 0;
    for (size_t i = 0; i < sorted.size(); ++i) {
        const Item& item = items[sorted[i]];
        for (uint32_t at = item.firstIndex; at < item.firstIndex + item.indexCount; at += 3) {
            const auto corner = [&](uint32_t which) { return vertices[item.firstVertex + indices[at + which]]; };
            const Vertex a = corner(0), b = corner(1), c = corner(2);
            const auto [left, right] = std::minmax({a.x, b.x, c.x});
            const auto [bottom, top] = std::minmax({a.y, b.y, c.y});
            samples.Each({left, bottom, right - left, top - bottom}, [&](size_t sample, Vec2 point) {
                if (i >= hidden[sample] && Covers(a, b, c, point)) ++coloured;
            });
        }
    }
    return static_cast<float>(coloured) / static_cast<float>(count);
}

}  // namespace engine
