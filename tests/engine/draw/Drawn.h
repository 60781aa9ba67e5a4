#pragma once
#include <gtest/gtest.h>

#include <cmath>

#include "engine/Engine.h"
#include "engine/draw/Image.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Scene.h"

namespace engine {

// A test that draws without a display and looks at the pixels.
class Drawn : public testing::Test {
  protected:
    static Engine::Options Offscreen(int width = 750, int height = 1334) {
        Engine::Options options;
        options.output = Engine::Output::Offscreen;
        options.width = width;
        options.height = height;
        options.contentFolder = "../content";
        options.sound = false;
        return options;
    }

    Engine engine{Offscreen()};

    Object& Place(Vec2 position, Vec2 size) {
        Object& object = engine.scene().root().AddChild("thing");
        object.SetLocalPosition(position);
        object.SetSize(size);
        return object;
    }
    Image& Show(Vec2 position, Vec2 size, Color color, SpritePtr sprite = nullptr) {
        Image& image = Place(position, size).Add<Image>();
        image.color = color;
        image.sprite = std::move(sprite);
        return image;
    }
    const Pixels& Shoot() {
        engine.Frame(1.0 / 60);
        shot = engine.renderer()->ReadPicture();
        return shot;
    }
    // The drawn colour, from 0 to 255, at a point of the canvas.
    std::array<int, 3> At(float x, float y) const {
        const int column = static_cast<int>((x / engine.canvas().x + 0.5f) * shot.width);
        const int row = static_cast<int>((0.5f - y / engine.canvas().y) * shot.height);
        const uint8_t* p = shot.At(column, row);
        return {p[0], p[1], p[2]};
    }

    static SpritePtr MakeSprite(const Pixels& pixels, Vec2 size = {}) {
        auto sprite = std::make_shared<Sprite>();
        sprite->texture = std::make_shared<Texture>(pixels);
        sprite->uv = {0, 0, 1, 1};
        sprite->size = size.x > 0 ? size : Vec2{float(pixels.width), float(pixels.height)};
        return sprite;
    }
    // A picture of `width` by `height` pixels whose colour is asked for each of them.
    template <class F>
    static Pixels Paint(int width, int height, F&& colorAt) {
        Pixels pixels{width, height, {}};
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                const Color c = colorAt(x, y);
                for (float channel : {c.r, c.g, c.b, c.a})
                    pixels.rgba.push_back(static_cast<uint8_t>(std::lround(channel * 255)));
            }
        return pixels;
    }

    Pixels shot;
};

}  // namespace engine
