#include "engine/particles/Particles.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/Fields.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Object.h"

namespace engine {
namespace {

constexpr float toRadians = 3.14159265f / 180;

Vec2 Towards(float degrees) {
    return {std::cos(degrees * toRadians), std::sin(degrees * toRadians)};
}

}  // namespace

float Particles::Random() {
    seed_ = seed_ * 1664525u + 1013904223u;
    return static_cast<float>(seed_ >> 8) / static_cast<float>(1 << 24);
}

void Particles::Play() {
    living_.clear();
    living_.reserve(static_cast<size_t>(std::max(most, 0)));
    if (!seed_) {
        // Systems side by side must not look alike.
        static uint32_t systems = 0;
        seed_ = ++systems * 2654435761u;
    }
    emitting_ = true;
    time_ = -delay;
    owed_ = 0;
    burstsDone_ = 0;
    for (float left = prewarm; left > 0; left -= 0.1f) OnFrame(std::min(left, 0.1f));
}

void Particles::Stop() {
    emitting_ = false;
}

void Particles::OnDisable() {
    emitting_ = false;
    living_.clear();
}

void Particles::OnFrame(float seconds) {
    for (Particle& particle : living_) Live(particle, seconds);
    std::erase_if(living_, [](const Particle& particle) { return particle.age >= particle.life; });
    if (emitting_) Emit(seconds);
}

void Particles::Emit(float seconds) {
    time_ += seconds;
    if (time_ < 0) return;
    int due = std::min(bursts, duration > 0 ? static_cast<int>(time_ / duration * static_cast<float>(bursts)) + 1 : 1);
    for (; burstsDone_ < due; ++burstsDone_)
        for (int i = 0; i < burst; ++i) Bear(0);
    if (duration > 0) {
        owed_ += rate * std::min(seconds, time_);
        for (; owed_ >= 1; owed_ -= 1) Bear(Random() * seconds);
    }
    if (time_ < duration) return;
    if (loop && duration > 0) {
        time_ = std::fmod(time_, duration);
        burstsDone_ = 0;
    } else {
        emitting_ = false;
    }
}

Vec2 Particles::ShapePoint(Vec2& outwards) {
    outwards = Towards(direction + (Random() - 0.5f) * spread);
    switch (shape) {
        case Shape::Point:
            return {};
        case Shape::Circle:
        case Shape::Ring: {
            outwards = Towards(Random() * 360);
            float distance = shape == Shape::Ring ? 0.5f : std::sqrt(Random()) / 2;
            return outwards * shapeSize * distance;
        }
        case Shape::Box: {
            float x = Random() - 0.5f;
            return Vec2{x, Random() - 0.5f} * shapeSize;
        }
        case Shape::Outline: {
            float way = Random() * 2 * (shapeSize.x + shapeSize.y);
            float side = way > shapeSize.x + shapeSize.y ? 1.0f : -1.0f;
            if (side > 0) way -= shapeSize.x + shapeSize.y;
            Vec2 half = shapeSize / 2;
            return way < shapeSize.x ? Vec2{way - half.x, half.y * side}
                                     : Vec2{half.x * side, way - shapeSize.x - half.y};
        }
        case Shape::Sprite: {
            Vec2 at;
            // A few tries find a covered point of any but the thinnest figure.
            for (int i = 0; i < 12; ++i) {
                at.x = Random();
                at.y = Random();
                if (!shapeSprite || AlphaAt(*shapeSprite, at) > 0.5f) break;
            }
            return (at - Vec2{0.5f, 0.5f}) * shapeSize;
        }
    }
    return {};
}

void Particles::Bear(float age) {
    if (static_cast<int>(living_.size()) >= most) return;
    Particle born;
    Vec2 outwards;
    born.position = ShapePoint(outwards);
    born.velocity = outwards * speed.At(Random());
    born.age = 0;
    born.life = std::max(life.At(Random()), 0.01f);
    born.size = size.At(Random());
    born.rotation = rotation.At(Random());
    born.spin = spin.At(Random());
    born.phase = Random() * 360;
    born.color = startColor;
    if (inWorld) {
        Vec2 base = object().ToWorld({});
        born.velocity = object().ToWorld(born.velocity) - base;
        born.position = object().ToWorld(born.position);
    }
    Live(born, age);
    living_.push_back(born);
}

void Particles::Live(Particle& particle, float seconds) const {
    particle.age += seconds;
    particle.velocity += gravity * seconds;
    if (drag > 0) particle.velocity = particle.velocity * std::max(0.0f, 1 - drag * seconds);
    particle.position += particle.velocity * seconds;
    particle.rotation += particle.spin * seconds;
}

void Particles::Draw(DrawList& list) {
    if (living_.empty()) return;
    const Texture* texture = sprite ? sprite->texture.get() : nullptr;
    const Rect uv = sprite ? sprite->uv : Rect{};
    const float shapeRatio = sprite && sprite->size.x > 0 ? sprite->size.y / sprite->size.x : 1;
    list.UseAdditive(additive);
    Transform2D toLocal;
    float worldScale = 1;
    if (inWorld) {
        toLocal = object().worldTransform().Inverse();
        const Transform2D& world = object().worldTransform();
        worldScale = std::sqrt(std::abs(world.a * world.d - world.b * world.c));
    }

    for (const Particle& particle : living_) {
        float part = particle.age / particle.life;
        Color tint = particle.color * color * colorOverLife.At(part, Color{});
        tint.a *= alphaOverLife.At(part, 1);
        float width = particle.size * sizeOverLife.At(part, 1) * worldScale;
        if (tint.a <= 0 || width <= 0) continue;

        Vec2 middle = particle.position;
        if (wander > 0) middle += Towards(particle.phase + particle.age * 70) * Vec2{wander, wander * 0.6f} * part;
        Vec2 right, up;
        if (trail > 0) {
            // The sprite points up; it lies along the way, its head at the particle.
            float length = particle.velocity.Length();
            up = length > 0 ? particle.velocity / length : Vec2{0, 1};
            right = Vec2{up.y, -up.x} * (width / 2);
            float half = std::max(width * shapeRatio, length * trail) / 2;
            middle = middle - up * half;
            up = up * half;
        } else {
            Vec2 along = Towards(particle.rotation);
            right = along * (width / 2);
            up = Vec2{-along.y, along.x} * (width * shapeRatio / 2);
        }
        Vec2 corners[4] = {middle - right - up, middle + right - up, middle + right + up, middle - right + up};
        if (inWorld)
            for (Vec2& corner : corners) corner = toLocal.Apply(corner);
        list.Quad(corners, texture, uv, tint);
    }
}

void Particles::Describe(Fields& f) {
    Graphic::Describe(f);
    f("sprite", sprite)("most", most)("additive", additive)("rate", rate)("burst", burst)("bursts", bursts);
    f("duration", duration)("loop", loop)("delay", delay)("prewarm", prewarm);
    f("shape", shape, {"Point", "Circle", "Ring", "Box", "Outline", "Sprite"});
    f("shapeSize", shapeSize)("shapeSprite", shapeSprite)("startColor", startColor);
    life.Describe(f, "life");
    size.Describe(f, "size");
    speed.Describe(f, "speed");
    f("direction", direction)("spread", spread);
    rotation.Describe(f, "rotation");
    spin.Describe(f, "spin");
    f("gravity", gravity)("drag", drag)("wander", wander)("trail", trail)("inWorld", inWorld);
    sizeOverLife.Describe(f, "sizeOverLife");
    alphaOverLife.Describe(f, "alphaOverLife");
    colorOverLife.Describe(f, "colorOverLife");
}

}  // namespace engine
