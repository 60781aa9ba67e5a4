/*
 * Draws a textured band along a line of points, or straight between two objects. Draw builds the
 * path in the object's own space, may bend a straight one into lightning, measures it and then
 * lays quads along it piece by piece. OnFrame advances the time that moves both the scrolling and
 * the lightning.
 */
#include "engine/draw/Belt.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/Fields.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Object.h"

namespace engine {
namespace {

constexpr float strayStep = 18;  // canvas units between the kinks of a lightning
constexpr size_t maxPoints = 400;

// From -1 to 1, the same for the same place and moment: drawing decides nothing and must not use up the game's luck.
float Noise(uint32_t place, uint32_t moment) {
    uint32_t n = place * 374761393u + moment * 668265263u;
    n = (n ^ (n >> 13)) * 1274126177u;
    // The low 16 bits, 0 to 65535, become 0 to 2 and then -1 to 1.
    return static_cast<float>((n ^ (n >> 16)) & 0xffff) / 32767.5f - 1;
}

}  // namespace

void Belt::Describe(Fields& fields) {
    Graphic::Describe(fields);
    fields.Optional("from", from)("to", to)("sprite", sprite)("width", width)("tile", tile)("scroll", scroll);
    fields("jitter", jitter)("jitterRate", jitterRate);
}

void Belt::OnFrame(float seconds) {
    time_ += seconds;
}

void Belt::Draw(DrawList& list) {
    // The draw list applies the object's transform to the quads, so world positions must first be
    // brought into its own space.
    const Transform2D inverse = object().worldTransform().Inverse();
    path_.clear();
    if (from && to) {
        path_.push_back(inverse.Apply(from->worldPosition()));
        path_.push_back(inverse.Apply(to->worldPosition()));
    } else {
        path_.insert(path_.end(), points.begin(), points.end());
    }
    if (path_.size() == 2 && jitter != 0) {
        const Vec2 start = path_[0], way = path_[1] - start;
        const float length = way.Length();
        // A length of 100 gives 100 / 18 + 1 = 6 pieces, so five points between the ends. The 1
        // keeps the divisor below above zero.
        const size_t kinks = std::min(static_cast<size_t>(length / strayStep) + 1, maxPoints);
        const Vec2 aside = length > 0 ? Vec2{-way.y, way.x} / length : Vec2{};
        // Cut to a whole number, so that at a rate of 18 one shape stays for 1/18 of a second.
        const auto moment = static_cast<uint32_t>(time_ * jitterRate);
        path_.resize(1);
        for (size_t i = 1; i < kinks; ++i) {
            const float t = static_cast<float>(i) / static_cast<float>(kinks);
            // The sine is 0 at both ends and 1 in the middle, which keeps the lightning tied to
            // its ends.
            const float stray = jitter * Noise(static_cast<uint32_t>(i), moment) * std::sin(t * 3.14159265f);
            path_.push_back(start + way * t + aside * stray);
        }
        path_.push_back(start + way);
    }
    if (path_.size() < 2) return;

    const Rect uv = sprite ? sprite->uv : Rect{};
    const Texture* texture = sprite ? sprite->texture.get() : nullptr;
    float total = 0;
    for (size_t i = 1; i < path_.size(); ++i) total += (path_[i] - path_[i - 1]).Length();
    if (total <= 0) return;
    const float repeat = tile > 0 ? tile : total;
    // The band's edge at a point: across the mean of the directions before and after, so that bends have no gaps.
    const auto side = [&](size_t i) {
        Vec2 across;
        int bands = 0;
        for (size_t j : {i, i + 1})
            if (j > 0 && j < path_.size()) {
                const Vec2 way = path_[j] - path_[j - 1];
                const float length = way.Length();
                if (length <= 0) continue;
                across += Vec2{-way.y, way.x} / length;
                ++bands;
            }
        const float length = across.Length();
        // Where the path turns straight back the two normals cancel out, and the band narrows to
        // nothing instead of dividing by almost zero.
        if (length < 0.01f) return Vec2{};
        // At a right angle the two unit normals add up to length 1.41, so the edge reaches 2 /
        // 1.41 = 1.41 times half the width. The cap of 2 stops spikes at sharp bends.
        return across * (width / 2 / length) * std::min(bands / length, 2.f);  // bends reach further out
    };

    float along = tile > 0 ? time_ * scroll : 0;
    // The floor also handles scrolling backwards: -5 with a repeat of 20 starts at 15.
    along -= std::floor(along / repeat) * repeat;
    for (size_t i = 1; i < path_.size(); ++i) {
        const Vec2 start = path_[i - 1], way = path_[i] - start, sideStart = side(i - 1), sideEnd = side(i);
        const float length = way.Length();
        // An atlas can't repeat by itself: the band is cut wherever the sprite begins anew.
        for (float done = 0; done < length;) {
            // The lower bound keeps the loop moving when the sprite is almost at its end.
            const float piece = std::min(length - done, std::max(repeat - along, 0.01f));
            const float t0 = done / length, t1 = (done + piece) / length;
            const Vec2 a = start + way * t0, b = start + way * t1;
            const Vec2 sideA = sideStart + (sideEnd - sideStart) * t0, sideB = sideStart + (sideEnd - sideStart) * t1;
            const Rect part{uv.x + uv.width * along / repeat, uv.y, uv.width * piece / repeat, uv.height};
            list.Quad({a - sideA, b - sideB, b + sideB, a + sideA}, texture, part, color);
            done += piece;
            along += piece;
            // The tolerance takes up rounding, so that no sliver of the old repetition is left
            // over.
            if (along >= repeat - 0.001f) along = 0;
        }
    }
}

}  // namespace engine
