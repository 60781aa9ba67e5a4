#include "engine/draw/Picture.h"
#include "engine/draw/Texture.h"
#include "game/framework/assets/MergeAtlas.h"
#include "tests/framework/scene/Stage.h"

namespace duskvale {
namespace {

using engine::Pixels;
using engine::SpritePtr;
using engine::Texture;

// A picture in the middle of a page of its own, all of one grey. Grey 0: the page can't be read.
SpritePtr Gray(const char* name, int width, int height, uint8_t gray) {
    constexpr int rim = 3;
    const int pageWidth = width + 2 * rim, pageHeight = height + 2 * rim;
    const auto load = [=](float) -> Texture::Sizes {
        if (gray == 0) return {};
        Pixels page{pageWidth, pageHeight, std::vector<uint8_t>(static_cast<std::size_t>(pageWidth) * pageHeight * 4)};
        for (int y = rim; y < rim + height; ++y)
            for (int x = rim; x < rim + width; ++x)
                std::fill_n(&page.rgba[(static_cast<std::size_t>(y) * pageWidth + x) * 4], 4, gray);
        page.weighted = true;
        return {page};
    };
    auto sprite = std::make_shared<engine::Sprite>();
    sprite->name = name;
    sprite->texture = std::make_shared<Texture>(Texture::Source{pageWidth, pageHeight, 2, load}, Texture::Sizes());
    const auto part = [](int pixels, int whole) { return static_cast<float>(pixels) / static_cast<float>(whole); };
    sprite->uv = {part(rim, pageWidth), part(rim, pageHeight), part(width, pageWidth), part(height, pageHeight)};
    sprite->size = {static_cast<float>(width) / 2, static_cast<float>(height) / 2};
    sprite->left = 7;
    return sprite;
}

struct MergeAtlasTest : Stage {
    // How many pixels of the page have this grey, and whether all of them lie within the sprite.
    static int Count(const Pixels& page, const engine::Sprite& sprite, uint8_t gray) {
        int count = 0;
        for (int y = 0; y < page.height; ++y)
            for (int x = 0; x < page.width; ++x) {
                if (page.At(x, y)[0] != gray) continue;
                ++count;
                const engine::Vec2 at{(static_cast<float>(x) + 0.5f) / static_cast<float>(page.width),
                                      (static_cast<float>(y) + 0.5f) / static_cast<float>(page.height)};
                EXPECT_TRUE(sprite.uv.Contains(at)) << sprite.name << " has pixels at " << x << ", " << y;
            }
        return count;
    }
};

TEST_F(MergeAtlasTest, ShowsItsPicturesFromOneTexture) {
    const MergeAtlas atlas(128, {Gray("large", 60, 80, 200), Gray("lost", 10, 10, 0), Gray("small", 20, 10, 100)}, 4);
    const SpritePtr large = atlas.GetSprite("large"), small = atlas.GetSprite("small");
    ASSERT_TRUE(large && small);
    EXPECT_EQ(large->texture, small->texture);
    EXPECT_EQ(large->size, (engine::Vec2{30, 40}));
    EXPECT_EQ(large->left, 7);
    EXPECT_FALSE(atlas.GetSprite("other"));

    const Texture::Sizes sizes = large->texture->source().load(1);
    EXPECT_EQ(Count(sizes.front(), *large, 200), 60 * 80);
    EXPECT_EQ(Count(sizes.front(), *small, 100), 20 * 10) << "a lost neighbour changes nothing";
}

TEST_F(MergeAtlasTest, RefusesMoreThanItsSize) {
    const auto make = [](int count) {
        return MergeAtlas(128, std::vector<SpritePtr>(static_cast<std::size_t>(count), Gray("a", 50, 50, 9)), 4);
    };
    EXPECT_NO_THROW(make(4));
    EXPECT_THROW(make(5), std::runtime_error);
}

}  // namespace
}  // namespace duskvale
