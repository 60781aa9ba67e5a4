#include "engine/draw/Image.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/assets/Fields.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Object.h"

namespace engine {
namespace {

constexpr int maxTiles = 100;  // across and up

// Draws parts of a sprite by places within the whole picture, from (0,0) at its lower left to (1,1).
struct Painter {
    DrawList& list;
    const Sprite& sprite;
    Rect rect;
    Color color;

    Vertex At(Vec2 place) const { return At(place, place); }
    Vertex At(Vec2 place, Vec2 inSprite) const {
        return {rect.x + rect.width * place.x,
                rect.y + rect.height * place.y,
                sprite.uv.x + sprite.uv.width * inSprite.x,
                sprite.uv.y + sprite.uv.height * (1 - inSprite.y),
                color.r,
                color.g,
                color.b,
                color.a,
                place.x,
                place.y};
    }
    void Part(Vec2 min, Vec2 max) const { Part(min, max, min, max); }
    void Part(Vec2 min, Vec2 max, Vec2 spriteMin, Vec2 spriteMax) const {
        static constexpr uint16_t order[6] = {0, 1, 2, 0, 2, 3};
        const Vertex quad[4] = {At(min, spriteMin), At({max.x, min.y}, {spriteMax.x, spriteMin.y}), At(max, spriteMax),
                                At({min.x, max.y}, {spriteMin.x, spriteMax.y})};
        list.Triangles(quad, 4, order, 6, sprite.texture.get());
    }

    // What lies behind this part can't be seen.
    void Hide(Vec2 min, Vec2 max) const {
        if (sprite.solid.width > 0 && color.a >= 1)
            list.Hide({rect.x + rect.width * min.x, rect.y + rect.height * min.y, rect.width * (max.x - min.x),
                       rect.height * (max.y - min.y)});
    }

    void Stretched(float reach) const {
        // A turned edge is smooth when the picture's clear surroundings are drawn along with it.
        if (sprite.texture && list.transform().b != 0) reach = std::max(reach, 1 / std::max(list.PixelScale(), 0.01f));
        const Vec2 beyond{reach / rect.width, reach / rect.height};
        Part(-beyond, Vec2{1, 1} + beyond);
        const Rect& solid = sprite.solid;
        Hide({solid.x, solid.y}, {solid.x + solid.width, solid.y + solid.height});
    }

    void Sliced() const {
        // Too small a rectangle squeezes its borders rather than turning them inside out.
        const float squeezeX = std::min(1.f, rect.width / std::max(sprite.left + sprite.right, 0.01f));
        const float squeezeY = std::min(1.f, rect.height / std::max(sprite.bottom + sprite.top, 0.01f));
        const float x[4] = {0, sprite.left * squeezeX / rect.width, 1 - sprite.right * squeezeX / rect.width, 1};
        const float y[4] = {0, sprite.bottom * squeezeY / rect.height, 1 - sprite.top * squeezeY / rect.height, 1};
        const Vec2 size{std::max(sprite.size.x, 0.01f), std::max(sprite.size.y, 0.01f)};
        const float inX[4] = {0, sprite.left / size.x, 1 - sprite.right / size.x, 1};
        const float inY[4] = {0, sprite.bottom / size.y, 1 - sprite.top / size.y, 1};

        // The middle has corners of its own: pressed together too much it would be drawn from a blurred size of the
        // picture, so that less of it is shown.
        constexpr int lines = 6;
        const auto withMiddle = [](const float(&edges)[4], float shown) {
            const float middle = (edges[1] + edges[2]) / 2, half = std::min(edges[2] - edges[1], shown) / 2;
            return std::array{edges[0], edges[1], middle - half, middle + half, edges[2], edges[3]};
        };
        constexpr float mostPressed = 1.2f;
        const auto u = withMiddle(inX, mostPressed * (x[2] - x[1]) * rect.width / size.x);
        const auto v = withMiddle(inY, mostPressed * (y[2] - y[1]) * rect.height / size.y);
        const std::array across{x[0], x[1], x[1], x[2], x[2], x[3]}, up{y[0], y[1], y[1], y[2], y[2], y[3]};
        Vertex grid[lines * lines];
        uint16_t order[54];
        int count = 0;
        for (std::size_t row = 0; row < lines; ++row)
            for (std::size_t column = 0; column < lines; ++column) {
                const std::size_t corner = row * lines + column;
                grid[corner] = At({across[column], up[row]}, {u[column], v[row]});
                if (row == lines - 1 || column == lines - 1) continue;
                if (across[column] == across[column + 1] || up[row] == up[row + 1]) continue;
                for (int next : {0, 1, lines + 1, 0, lines + 1, lines})
                    order[count++] = static_cast<uint16_t>(static_cast<int>(corner) + next);
            }
        list.Triangles(grid, lines * lines, order, count, sprite.texture.get());

        const auto stretch = [](const float(&from)[4], const float(&to)[4], float place) {
            int part = 0;
            while (part < 2 && place > from[part + 1]) ++part;
            return to[part] +
                   (place - from[part]) * (to[part + 1] - to[part]) / std::max(from[part + 1] - from[part], 0.0001f);
        };
        const Rect& solid = sprite.solid;
        Hide({stretch(inX, x, solid.x), stretch(inY, y, solid.y)},
             {stretch(inX, x, solid.x + solid.width), stretch(inY, y, solid.y + solid.height)});
    }

    void Tiled() const {
        const Vec2 tile{std::max(sprite.size.x / rect.width, 1.f / maxTiles),
                        std::max(sprite.size.y / rect.height, 1.f / maxTiles)};
        for (float y = 0; y < 1; y += tile.y)
            for (float x = 0; x < 1; x += tile.x) {
                const Vec2 end{std::min(x + tile.x, 1.f), std::min(y + tile.y, 1.f)};
                Part({x, y}, end, {0, 0}, {(end.x - x) / tile.x, (end.y - y) / tile.y});
            }
    }

    void Radial(float fill) const {
        Vertex fan[8];
        uint16_t order[18];
        int points = 0, count = 0;
        fan[points++] = At({0.5f, 0.5f});
        // Clockwise from the top: over each corner on the way, then to where the hand points.
        const auto edge = [](float turn) {
            const float angle = turn * 6.2831853f;
            const Vec2 hand{std::sin(angle), std::cos(angle)};
            return Vec2{0.5f, 0.5f} + hand * (0.5f / std::max(std::abs(hand.x), std::abs(hand.y)));
        };
        for (float turn : {0.f, 0.125f, 0.375f, 0.625f, 0.875f})
            if (turn < fill) fan[points++] = At(edge(turn));
        fan[points++] = At(edge(fill));
        for (int i = 2; i < points; ++i)
            for (int corner : {0, i - 1, i}) order[count++] = static_cast<uint16_t>(corner);
        list.Triangles(fan, points, order, count, sprite.texture.get());
    }
};

}  // namespace

void Image::SetNativeSize() {
    if (sprite) object().SetSize(sprite->size);
}

void Image::Describe(Fields& fields) {
    Graphic::Describe(fields);
    fields("sprite", sprite)("mode", mode,
                             {"Stretched", "Sliced", "Tiled", "FilledHorizontal", "FilledVertical", "FilledRadial"})(
        "fill", fill)("keepAspect", keepAspect)("touchAlpha", touchAlpha);
}

Rect Image::Area(const Sprite& shown) const {
    const Rect rect = object().rect();
    if (!keepAspect || shown.size.x <= 0 || shown.size.y <= 0) return rect;
    const float scale = std::min(rect.width / shown.size.x, rect.height / shown.size.y);
    const Vec2 size = shown.size * scale, center = rect.Center();
    return {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
}

bool Image::ContainsWorld(Vec2 point) const {
    if (!Graphic::ContainsWorld(point)) return false;
    if (touchAlpha <= 0 || !sprite) return true;
    const Rect area = Area(*sprite);
    const Vec2 local = object().ToLocal(point);
    return area.Contains(local) &&
           AlphaAt(*sprite, {(local.x - area.x) / area.width, (local.y - area.y) / area.height}) >= touchAlpha;
}

void Image::Draw(DrawList& list) {
    static const Sprite plain;
    const Sprite& shown = sprite ? *sprite : plain;
    const Rect rect = Area(shown);
    if (rect.width <= 0 || rect.height <= 0) return;

    float reach = 0;  // of a glow, beyond the picture
    if (material) {
        if (auto found = material->values.find("_Reach"); found != material->values.end())
            if (const float* units = std::get_if<float>(&found->second)) reach = *units;
        list.UseArea(shown.uv);
    }
    if (!list.Sees({rect.x - reach, rect.y - reach, rect.width + 2 * reach, rect.height + 2 * reach})) return;

    if (shown.texture && mode != Mode::Sliced && mode != Mode::Tiled)
        shown.texture->ShowAt(shown.uv.width, shown.size.x, rect.width * list.PixelScale());
    const Painter painter{list, shown, rect, color};
    const float part = std::clamp(fill, 0.f, 1.f);
    switch (mode) {
        case Mode::Stretched:
            painter.Stretched(reach);
            break;
        case Mode::Sliced:
            painter.Sliced();
            break;
        case Mode::Tiled:
            painter.Tiled();
            break;
        case Mode::FilledHorizontal:
            painter.Part({0, 0}, {part, 1});
            break;
        case Mode::FilledVertical:
            painter.Part({0, 0}, {1, part});
            break;
        case Mode::FilledRadial:
            painter.Radial(part);
            break;
    }
}

}  // namespace engine
