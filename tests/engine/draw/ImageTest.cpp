#include "engine/draw/Belt.h"
#include "engine/draw/Mask.h"
#include "tests/engine/draw/Drawn.h"

namespace engine {
namespace {

using RGB = std::array<int, 3>;
const RGB black{0, 0, 0}, red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255}, white{255, 255, 255};

class ImageDrawn : public Drawn {
  protected:
    // Red, green above; blue, white below.
    SpritePtr quarters = MakeSprite(Paint(64, 64, [](int x, int y) {
        return y < 32 ? (x < 32 ? Color{1, 0, 0, 1} : Color{0, 1, 0, 1})
                      : (x < 32 ? Color{0, 0, 1, 1} : Color{1, 1, 1, 1});
    }));
    // A green middle within a red border of 8 pixels.
    SpritePtr framed = [] {
        auto sprite = std::make_shared<Sprite>(*MakeSprite(Paint(32, 32, [](int x, int y) {
            return x < 8 || y < 8 || x >= 24 || y >= 24 ? Color{1, 0, 0, 1} : Color{0, 1, 0, 1};
        })));
        sprite->left = sprite->right = sprite->top = sprite->bottom = 8;
        return sprite;
    }();
};

TEST_F(ImageDrawn, LaterAndHigherOrdersCoverEarlierOnes) {
    Show({0, 0}, {100, 100}, {1, 0, 0, 1});
    Show({50, 0}, {100, 100}, {0, 1, 0, 1});
    Show({100, 0}, {100, 100}, {0, 0, 1, 1}).object().SetOrder(-490);
    // Drawn together with the first, which it must not draw over the second.
    Show({0, 200}, {100, 100}, {1, 1, 1, 1}, quarters);
    Show({0, 200}, {50, 50}, {0, 0, 1, 1});
    Show({0, 200}, {20, 20}, {1, 1, 1, 1}, quarters);
    Shoot();
    EXPECT_EQ(At(-20, 0), red);
    EXPECT_EQ(At(20, 0), green);
    EXPECT_EQ(At(80, 0), green);
    EXPECT_EQ(At(130, 0), blue);
    EXPECT_EQ(At(300, 0), black);
    EXPECT_EQ(At(-40, 240), red);
    EXPECT_EQ(At(-20, 220), blue);
    EXPECT_EQ(At(-5, 205), red);
}

TEST_F(ImageDrawn, SolidPartsHideOnlyWhatLiesBehindThem) {
    auto solid = std::make_shared<Sprite>(*framed);
    solid->solid = {0.25f, 0.25f, 0.5f, 0.5f};
    Show({0, 0}, {400, 400}, {1, 1, 1, 1}, quarters);
    Image& card = Show({0, 0}, {200, 200}, {1, 1, 1, 1}, solid);
    Show({0, 0}, {40, 40}, {1, 1, 1, 1}, quarters);  // drawn together with the first
    Shoot();
    EXPECT_EQ(At(-150, 150), red);
    EXPECT_EQ(At(-30, 30), green);
    EXPECT_EQ(At(-10, 10), red);
    EXPECT_EQ(At(10, -10), white);
    // Sliced, its middle grows; faded, it shows what lies behind.
    card.mode = Image::Mode::Sliced;
    Shoot();
    EXPECT_EQ(At(-85, 0), green);
    card.mode = Image::Mode::Stretched;
    card.object().SetAlpha(0.5f);
    Shoot();
    EXPECT_NEAR(At(-30, 30)[0], 128, 2);
}

TEST_F(ImageDrawn, OpacityOfTheTreeAndOfTheColorMultiply) {
    Image& parent = Show({0, 0}, {10, 10}, {1, 1, 1, 1});
    parent.object().SetAlpha(0.5f);
    Object& child = parent.object().AddChild("child");
    child.SetSize({100, 100});
    child.Add<Image>().color = {1, 0, 0, 0.5f};
    Shoot();
    EXPECT_NEAR(At(30, 30)[0], 64, 2);
    parent.object().SetActive(false);
    Shoot();
    EXPECT_EQ(At(30, 30), black);
}

TEST_F(ImageDrawn, ShowsPicturesUprightTurnedAndMirrored) {
    Image& image = Show({0, 0}, {200, 200}, {}, quarters);
    const auto corners = [&] {
        Shoot();
        return std::array{At(-50, 50), At(50, 50), At(-50, -50), At(50, -50)};
    };
    EXPECT_EQ(corners(), (std::array{red, green, blue, white}));
    image.object().SetRotation(90);  // counter-clockwise
    EXPECT_EQ(corners(), (std::array{green, white, red, blue}));
    image.object().SetRotation(0);
    image.object().SetScale({-1, 1});
    EXPECT_EQ(corners(), (std::array{green, red, white, blue}));
}

TEST_F(ImageDrawn, SlicedPicturesKeepTheirBorders) {
    Image& image = Show({0, 0}, {200, 100}, {}, framed);
    image.mode = Image::Mode::Sliced;
    for (float mirror : {1.f, -1.f}) {
        image.object().SetScale({mirror, 1});
        Shoot();
        for (float side : {-1.f, 1.f}) {
            EXPECT_EQ(At(side * 96, 0), red);
            EXPECT_EQ(At(side * 84, 0), green);
            EXPECT_EQ(At(0, side * 46), red);
            EXPECT_EQ(At(0, side * 34), green);
        }
    }
    image.object().SetSize({10, 100});  // narrower than both borders
    Shoot();
    EXPECT_EQ(At(3, 0), red);
    EXPECT_EQ(At(7, 0), black);
}

TEST_F(ImageDrawn, SlicedPicturesStaySharpWhenTheirMiddleIsPressedTogether) {
    auto tall = std::make_shared<Sprite>(*MakeSprite(Paint(32, 256, [](int x, int) {
        return x < 3 ? Color{1, 0, 0, 1} : Color{0, 1, 0, 1};
    })));
    tall->left = tall->right = tall->top = tall->bottom = 8;
    Show({0, 0}, {100, 20}, {}, tall).mode = Image::Mode::Sliced;
    Shoot();
    EXPECT_EQ(At(-48.5f, 0), red);
    EXPECT_EQ(At(-44.5f, 0), green);
}

TEST_F(ImageDrawn, FillsAsFarAsItIsTold) {
    struct {
        Image::Mode mode;
        float fill;
        std::vector<Vec2> seen, unseen;
    } cases[] = {
        {Image::Mode::FilledHorizontal, 0.25f, {{-60, 50}}, {{-40, 50}, {90, 0}}},
        {Image::Mode::FilledVertical, 0.75f, {{0, -90}, {0, 40}}, {{0, 60}}},
        {Image::Mode::FilledRadial, 0.25f, {{30, 60}, {60, 30}}, {{-30, 60}, {30, -60}}},
        {Image::Mode::FilledRadial, 0.6f, {{60, 60}, {60, -60}, {-10, -90}}, {{-60, 60}, {-90, -10}}},
        {Image::Mode::FilledRadial, 1, {{60, 60}, {60, -60}, {-60, -60}, {-60, 60}, {-1, 90}}, {}},
        {Image::Mode::FilledRadial, 0, {}, {{60, 60}, {-1, 90}}},
    };
    Image& image = Show({0, 0}, {200, 200}, {1, 0, 0, 1});
    for (const auto& c : cases) {
        image.mode = c.mode;
        image.fill = c.fill;
        Shoot();
        for (Vec2 p : c.seen) EXPECT_EQ(At(p.x, p.y), red) << int(c.mode) << ' ' << c.fill << ' ' << p.x << ' ' << p.y;
        for (Vec2 p : c.unseen) EXPECT_EQ(At(p.x, p.y), black) << int(c.mode) << ' ' << p.x << ' ' << p.y;
    }
}

TEST_F(ImageDrawn, TiledPicturesRepeatAtTheirOwnSize) {
    Show({0, 0}, {160, 64}, {}, quarters).mode = Image::Mode::Tiled;
    Shoot();
    EXPECT_EQ(At(-70, 16), red);
    EXPECT_EQ(At(-30, 16), green);
    EXPECT_EQ(At(-10, 16), red);
    EXPECT_EQ(At(70, 16), red);  // the last one is cut
}

TEST_F(ImageDrawn, MasksCutWhatLiesBelowThem) {
    Object& window = Place({0, 0}, {100, 100});
    Mask& mask = window.Add<Mask>();
    Object& child = window.AddChild("child");
    child.SetSize({300, 300});
    Image& image = child.Add<Image>();
    image.color = {1, 0, 0, 1};
    const auto row = [&](std::initializer_list<float> places) {
        Shoot();
        std::string seen;
        for (float x : places) seen += At(x, 0) == red ? 'r' : '.';
        return seen;
    };
    EXPECT_EQ(row({-60, -40, 40, 60}), ".rr.");
    mask.right = 30;
    EXPECT_EQ(row({-60, -40, 15, 40, 60}), ".rr..");
    image.maskMode = Graphic::MaskMode::Outside;
    EXPECT_EQ(row({-160, -60, -40, 15, 40, 60}), ".r..rr");
    image.maskMode = Graphic::MaskMode::Ignore;
    EXPECT_EQ(row({-60, 0, 60}), "rrr");
    image.maskMode = Graphic::MaskMode::Inside;
    mask.right = 0;
    window.SetRotation(45);  // a diamond, 71 wide to each side
    EXPECT_EQ(row({-75, -66, 0, 66, 75}), ".rrr.");
    Shoot();
    EXPECT_EQ(At(45, 45), black);
}

TEST_F(ImageDrawn, ASpriteMaskCutsToItsShape) {
    Object& window = Place({0, 0}, {100, 100});
    window.Add<Mask>().sprite = MakeSprite(Paint(64, 64, [](int x, int y) {
        return Color{1, 1, 1, std::hypot(x - 31.5f, y - 31.5f) < 32 ? 1.f : 0.f};
    }));
    Object& child = window.AddChild("child");
    child.SetSize({300, 300});
    Image& image = child.Add<Image>();
    image.color = {1, 0, 0, 1};
    Shoot();
    EXPECT_EQ(At(0, 45), red);
    EXPECT_EQ(At(30, 30), red);
    EXPECT_EQ(At(43, 43), black);
    EXPECT_EQ(At(60, 0), black);
    image.maskMode = Graphic::MaskMode::Outside;
    Shoot();
    EXPECT_EQ(At(0, 45), black);
    EXPECT_EQ(At(43, 43), red);
    EXPECT_EQ(At(60, 0), red);
}

// Effects stand anywhere in the tree; while a book is open, they are seen only within its window.
TEST_F(ImageDrawn, AMaskForEffectsCutsThoseWhoseMaterialAsks) {
    Image& effect = Show({0, 0}, {200, 200}, {1, 0, 0, 1});
    effect.material = std::make_shared<Material>(Material{"", "", {{"_StencilComp", 3.f}}});
    Show({300, 0}, {20, 20}, {1, 0, 0, 1});
    Object& book = Place({0, 0}, {100, 100});
    book.SetActive(false);
    book.Add<Mask>().forEffects = true;
    Shoot();
    EXPECT_EQ(At(80, 0), red);
    book.SetActive(true);
    Shoot();
    EXPECT_EQ(At(40, 0), red);
    EXPECT_EQ(At(80, 0), black);
    EXPECT_EQ(At(300, 0), red);
    effect.material->values["_StencilComp"] = 0.f;
    Shoot();
    EXPECT_EQ(At(80, 0), red);
}

TEST_F(ImageDrawn, ABeltFollowsItsEnds) {
    Object &from = Place({-100, 0}, {}), &to = Place({100, 100}, {});
    Belt& belt = Place({50, -300}, {}).Add<Belt>();
    belt.from = from;
    belt.to = to;
    belt.width = 20;
    belt.color = {0, 1, 0, 1};
    Shoot();
    EXPECT_EQ(At(0, 50), green);
    EXPECT_EQ(At(50, 75), green);
    EXPECT_EQ(At(0, 70), black);
    to.SetLocalPosition({100, 0});
    Shoot();
    EXPECT_EQ(At(50, 0), green);
    EXPECT_EQ(At(50, 75), black);
}

// A picture of any shape is touched where it shows something, also where it keeps its proportions.
TEST_F(ImageDrawn, AFingerGoesThroughWhatIsClear) {
    Image& image = Show({0, 0}, {200, 100}, {1, 1, 1, 1}, MakeSprite(Paint(64, 64, [](int x, int y) {
                            return Color{1, 1, 1, x < 32 ? 1.f : y < 32 ? 0.5f : 0.f};
                        })));
    const auto touched = [&](float x, float y) { return image.ContainsWorld({x, y}); };
    EXPECT_TRUE(touched(50, -25)) << "without a limit its whole rectangle counts";
    image.touchAlpha = 0.3f;
    EXPECT_TRUE(touched(-50, -25));
    EXPECT_TRUE(touched(50, 25));
    EXPECT_FALSE(touched(50, -25));
    EXPECT_FALSE(touched(-110, 0));
    image.touchAlpha = 0.6f;
    EXPECT_FALSE(touched(50, 25));
    image.keepAspect = true;
    EXPECT_TRUE(touched(-25, 0));
    EXPECT_FALSE(touched(-75, 0));
}

}  // namespace
}  // namespace engine
