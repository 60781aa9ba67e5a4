#include <SDL.h>

#include <atomic>
#include <thread>

#include "engine/draw/DrawList.h"
#include "engine/draw/Mask.h"
#include "engine/draw/Texture.h"
#include "engine/draw/gl/Context.h"
#include "tests/engine/draw/Drawn.h"

namespace engine {
namespace {

class TextureDrawn : public Drawn {
  protected:
    static constexpr int size = 64;
    std::atomic<int> loads = 0;

    // A page of a bundle, blue below and red above.
    SpritePtr MakePage(float detail) {
        const Pixels pixels = Paint(size, size, [](int, int y) {
            return y < size / 2 ? Color{1, 0, 0, 1} : Color{0, 0, 1, 1};
        });
        Texture::Source source{size, size, detail, {}};
        source.load = [this, pixels](float share) {
            ++loads;
            return Texture::Shrink(pixels, share);
        };
        auto sprite = std::make_shared<Sprite>();
        sprite->texture = std::make_shared<Texture>(std::move(source), Texture::Sizes());
        sprite->uv = {0, 0, 1, 1};
        sprite->size = {size / detail, size / detail};
        return sprite;
    }
    void Look() {
        Shoot();
        EXPECT_EQ(At(0, 20), (std::array{255, 0, 0}));
        EXPECT_EQ(At(0, -20), (std::array{0, 0, 255}));
    }
};

TEST_F(TextureDrawn, PagesTakeMemoryWhileTheyAreShown) {
    Shoot();
    const size_t before = Texture::BytesHeld();
    Image& image = Show({0, 0}, {60, 60}, {1, 1, 1, 1}, MakePage(1));
    Look();
    for (int i = 0; i < 4; ++i) engine.Frame(5);
    Look();
    EXPECT_EQ(loads, 1);
    EXPECT_GE(Texture::BytesHeld() - before, size * size * 4);

    image.object().SetActive(false);
    engine.Frame(5);
    EXPECT_GT(Texture::BytesHeld(), before) << "it may come back soon";
    engine.Frame(6);
    EXPECT_EQ(Texture::BytesHeld(), before);
    EXPECT_EQ(image.sprite->texture->AlphaAt({0.5f, 0.5f}), 1) << "a finger still finds it";
    EXPECT_EQ(loads, 1);

    image.object().SetActive(true);
    Look();
    EXPECT_EQ(loads, 2);
}

TEST_F(TextureDrawn, PagesStayWhileTheWindowIsMinimized) {
    const auto tell = [](Uint8 what) {
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT;
        event.window.event = what;
        SDL_PushEvent(&event);
    };
    Show({0, 0}, {60, 60}, {1, 1, 1, 1}, MakePage(1));
    Look();
    tell(SDL_WINDOWEVENT_MINIMIZED);
    engine.Frame(60, false);
    tell(SDL_WINDOWEVENT_RESTORED);
    Look();
    EXPECT_EQ(loads, 1);
}

TEST_F(TextureDrawn, PagesAreReadAheadOfTheirShow) {
    const SpritePtr page = MakePage(1);
    page->texture->Prepare();
    for (int i = 0; i < 500 && loads == 0; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(loads, 1);
    Show({0, 0}, {60, 60}, {1, 1, 1, 1}, page);
    Look();
    EXPECT_EQ(loads, 1);
}

TEST_F(TextureDrawn, PagesComeBackWhenTheirContextIsLost) {
    Show({0, 0}, {60, 60}, {1, 1, 1, 1}, MakePage(1));
    Look();
    gl::EnterContext();
    Look();
    EXPECT_EQ(loads, 2);
}

TEST_F(TextureDrawn, PagesHaveNoMorePixelsThanTheScreen) {
    Shoot();
    const size_t before = Texture::BytesHeld();
    Object& object = Show({0, 0}, {60, 60}, {1, 1, 1, 1}, MakePage(2)).object();
    // A page changes its size beside the game, and shows what it has until then.
    const auto comesToBe = [&](bool whole) {
        const auto holds = [&] {
            Look();
            return (Texture::BytesHeld() - before >= size * size * 4) == whole;
        };
        for (int i = 0; i < 500 && !holds(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        return holds();  // and stays so
    };
    EXPECT_TRUE(comesToBe(false));
    engine.Resize(1500, 2668);
    EXPECT_TRUE(comesToBe(true));
    engine.Resize(750, 1334);
    engine.Frame(11);  // it may be enlarged again soon
    EXPECT_TRUE(comesToBe(false));
    object.SetSize({300, 300});
    Look();
    EXPECT_TRUE(comesToBe(true)) << "enlarged, it would look soft";
    object.SetSize({60, 60});
    engine.Frame(11);
    EXPECT_TRUE(comesToBe(false));
}

TEST_F(TextureDrawn, FillCountsWhatIsColouredAgainAndAgain) {
    const auto fill = [&] {
        DrawList list;
        list.canvas = engine.canvas();
        list.Collect(engine.scene().root());
        return list.Fill();
    };
    const Vec2 whole = engine.canvas();
    EXPECT_EQ(fill(), 0);
    Show({0, 0}, whole, {1, 1, 1, 0.5f});
    Show({0, 0}, whole * 3, {1, 1, 1, 0.5f});
    EXPECT_NEAR(fill(), 2, 0.01) << "only what lies on the screen";
    auto solid = std::make_shared<Sprite>();
    solid->solid = {0, 0, 1, 1};
    Object& upper = Show({0, whole.y / 4}, {whole.x, whole.y / 2}, {1, 1, 1, 1}, solid).object();
    EXPECT_NEAR(fill(), 1.5f, 0.01) << "nothing behind it is coloured";

    // Seen through a window of half its height.
    Object& window = engine.scene().root().AddChild("window");
    window.SetSize({whole.x, whole.y / 2});
    window.Add<Mask>();
    upper.SetParent(window);
    EXPECT_NEAR(fill(), 1.75f, 0.01) << "it hides only where it is seen";
}

}  // namespace
}  // namespace engine
