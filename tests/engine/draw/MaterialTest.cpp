#include <fstream>

#include "engine/assets/Assets.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "tests/engine/draw/Drawn.h"

namespace engine {
namespace {

class MaterialDrawn : public Drawn {
  protected:
    SpritePtr red = MakeSprite(Paint(32, 32, [](int, int) { return Color{1, 0, 0, 1}; }));
    SpritePtr blue = MakeSprite(Paint(32, 32, [](int, int) { return Color{0, 0, 1, 1}; }));
    Image& image = Show({0, 0}, {200, 200}, {}, red);

    Material& Use(const std::string& name) {
        image.material = engine.assets().LoadMaterial("shaders/materials/" + name);
        EXPECT_TRUE(image.material) << name;
        return *image.material;
    }
    // How much of the image shows each channel at more than half its strength.
    std::array<float, 3> Shares() {
        Shoot();
        std::array<float, 3> shares{};
        for (int x = -95; x < 100; x += 10)
            for (int y = -95; y < 100; y += 10)
                for (size_t channel : {0, 1, 2})
                    shares[channel] += At(float(x), float(y))[channel] > 127 ? 1 / 400.f : 0;
        return shares;
    }
};

TEST_F(MaterialDrawn, AllMaterialsOfTheContentDrawWithoutErrors) {
    std::string errors;
    Log::SetReceiver([&](LogKind, const std::string& text, const std::string&) { errors += text + "\n"; });
    std::ifstream file("../content/shaders/materials.json");
    const Json all = Json::parse(file);
    for (const auto& entry : all.items()) {
        Use(entry.key());
        Shoot();
    }
    Log::SetReceiver({});
    EXPECT_GT(all.size(), 20u);
    EXPECT_EQ(errors, "");
}

TEST_F(MaterialDrawn, ABrokenShaderLeavesAVisiblePlaceholder) {
    image.material = std::make_shared<Material>(Material{"lost", "no-such-shader", {}});
    const auto shares = Shares();
    EXPECT_GT(shares[0], 0.3f);
    EXPECT_EQ(shares[0], shares[2]);
}

TEST_F(MaterialDrawn, GreyHasNoColor) {
    Use("cardViewGray").values["_Amount"] = 1.f;
    Shoot();
    const auto color = At(0, 0);
    EXPECT_EQ(color[0], color[1]);
    EXPECT_EQ(color[1], color[2]);
    EXPECT_GT(color[0], 20);
}

TEST_F(MaterialDrawn, ManyGreyPicturesShareCalls) {
    Use("cardViewGray");
    // Each lies on the edge of the one before it, so that their order counts.
    constexpr int count = 60;
    const auto x = [](int i) { return -300 + 10.f * static_cast<float>(i); };
    for (int i = 0; i < count; ++i) Show({x(i), 300}, {20, 200}, {}, i % 2 ? blue : red).material = image.material;
    Shoot();
    EXPECT_LE(engine.renderer()->lastFrame.drawCalls, 40);
    EXPECT_FALSE(engine.renderer()->lastFrame.isCopied) << "grey does not glow";
    for (int i = 0; i < count; ++i) {
        const auto color = At(x(i) - 5, 300);
        EXPECT_EQ(color[0] > color[2], i % 2 == 0) << i;
    }
}

TEST_F(MaterialDrawn, AdditiveLightKeepsWhatLiesBelow) {
    image.sprite = blue;
    Image& above = Show({0, 0}, {100, 100}, {}, red);
    above.material = std::make_shared<Material>(Material{"", "additive", {}});
    Shoot();
    EXPECT_EQ(At(0, 0), (std::array{255, 0, 255}));
}

TEST_F(MaterialDrawn, BurningEatsThePictureUp) {
    Material& material = Use("Burning");
    material.values["_Color"] = Color{0, 0, 0, 1};
    float before = 1.01f;
    for (float step : {0.f, 0.3f, 0.6f, 1.f}) {
        material.values["_Step"] = step;
        const float rest = Shares()[0];
        EXPECT_LT(rest, before) << step;
        before = rest;
        if (step == 0) {
            EXPECT_GT(rest, 0.95f);
        }
    }
    EXPECT_EQ(before, 0);
}

TEST_F(MaterialDrawn, DissolvingLeadsFromTheOtherPictureToItsOwn) {
    Material& material = Use("DissolveForReplace");
    material.values["_OtherTex"] = blue;
    material.values["_Color"] = Color{0, 0, 0, 1};
    material.values["_Step"] = 0.08f;
    EXPECT_GT(Shares()[2], 0.9f);
    material.values["_Step"] = 0.6f;
    const auto half = Shares();
    EXPECT_GT(half[0], 0.15f);
    EXPECT_GT(half[2], 0.15f);
    material.values["_Step"] = 1.3f;
    EXPECT_GT(Shares()[0], 0.999f);
}

TEST_F(MaterialDrawn, OutlinesShineBeyondTheCard) {
    Use("MTLightRoleActiveBlue");
    Shoot();
    EXPECT_GT(At(0, 105)[2], 100);
    EXPECT_EQ(At(0, 150)[2], 0);
}

TEST_F(MaterialDrawn, OnlyWhatIsBrighterThanWhiteGlows) {
    image.sprite = nullptr;
    image.color = {1, 1, 1, 1};
    Shoot();
    EXPECT_EQ(At(0, 104)[1], 0);
    image.color = {1, 3, 1, 1};
    Shoot();
    EXPECT_GT(At(0, 104)[1], 20);
    engine.renderer()->post.bloom = false;
    Shoot();
    EXPECT_EQ(At(0, 104)[1], 0);
}

TEST_F(MaterialDrawn, TheWholePictureTurnsWarmColdAndBright) {
    image.sprite = nullptr;
    image.color = {0.4f, 0.4f, 0.4f, 1};
    auto& post = engine.renderer()->post;
    const auto color = [&] {
        Shoot();
        return At(0, 0);
    };
    EXPECT_EQ(color(), (std::array{102, 102, 102}));
    post.temperature = 100;
    EXPECT_GT(color()[0], color()[2] + 20);
    post.temperature = -50;
    EXPECT_LT(color()[0], color()[2] - 10);
    post.temperature = 0;
    post.exposure = 1;
    EXPECT_EQ(color(), (std::array{204, 204, 204}));
}

}  // namespace
}  // namespace engine
