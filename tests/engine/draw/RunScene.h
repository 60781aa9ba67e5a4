#pragma once
#include <string>
#include <vector>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/scene/Scene.h"

namespace engine {

// As much to draw as the game shows during a run: a board of 16 cards, a hand, the panels around them and 200 sparks.
class RunScene {
  public:
    // Sprites come from `find`; those that it lacks are plain rectangles.
    template <class F>
    RunScene(Engine& engine, F&& find) : root_(engine.scene().root()) {
        const char* kinds[] = {"monster", "food", "equip", "magic", "prop"};
        Add(root_, {0, 0}, {750, 1334}, find("chapter1_bg"));
        Add(root_, {0, 135}, {654, 840}, find("panel")).mode = Image::Mode::Sliced;
        for (int i = 0; i < 16; ++i) {
            const Vec2 place{-235.f + 157.f * float(i % 4), 443.f - 205.f * float(i / 4)};
            cards.push_back(&Card(root_, place, find(std::string("cardbg_") + kinds[i % 5]), find("figure"), i + 3));
        }
        for (int i = 0; i < 5; ++i) {
            Object& card = Card(root_, {-160.f + 80 * i, -440.f - std::abs(i - 2) * 10.f},
                                find(std::string("cardbg_") + kinds[4 - i]), find("figure"), i);
            card.SetRotation(14.f - 7 * i);
        }
        Add(root_, {0, -593}, {722, 120}, find("panel")).mode = Image::Mode::Sliced;
        Write(root_, {-205, -550}, "夜行者  <color=#7FD6FF>LV.7</color>", 22);
        Write(root_, {-70, -595}, "34 / 50", 24);
        Write(root_, {0, 618}, "第一章 · 幽暗林地", 20);
        Write(root_, {0, 590}, "第 3 关", 24);
        for (int i = 0; i < 200; ++i) {
            Image& spark = Add(root_, {float(i * 97 % 700) - 350, float(i * 61 % 1200) - 600}, {12, 12}, find("spark"));
            spark.color = {1.4f, 0.9f, 0.4f, 0.7f};
            spark.material = additive_;
        }
    }
    std::vector<Object*> cards;

  private:
    static Image& Add(Object& parent, Vec2 place, Vec2 size, SpritePtr sprite) {
        Object& object = parent.AddChild("image");
        object.SetLocalPosition(place);
        object.SetSize(size);
        Image& image = object.Add<Image>();
        image.sprite = std::move(sprite);
        if (!image.sprite) image.color = {0.2f, 0.2f, 0.3f, 1};
        return image;
    }
    static void Write(Object& parent, Vec2 place, const std::string& words, float size) {
        Object& object = parent.AddChild("text");
        object.SetLocalPosition(place);
        object.SetSize({300, 40});
        Text& text = object.Add<Text>();
        text.SetText(words);
        text.size = size;
        text.bold = true;
        text.outlineWidth = 2;
    }
    static Object& Card(Object& parent, Vec2 place, SpritePtr frame, SpritePtr figure, int value) {
        Object& card = parent.AddChild("card");
        card.SetLocalPosition(place);
        Add(card, {0, 0}, {156, 208}, std::move(frame));
        Add(card, {0, 10}, {110, 110}, std::move(figure));
        Write(card, {44, -70}, std::to_string(value), 28);
        return card;
    }

    Object& root_;
    MaterialPtr additive_ = std::make_shared<Material>(Material{"sparks", "additive", {}});
};

}  // namespace engine
