#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Components.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/particles/Particles.h"
#include "engine/scene/Scene.h"
#include "tools/pack/Store.h"

// Loads what the packer made of the project's own content, as the game does.
namespace duskvale {
namespace {

using engine::Json;
using testing::IsEmpty;

class ContentTest : public testing::Test {
  protected:
    ContentTest() {
        engine::Log::SetReceiver(
            [this](engine::LogKind, const std::string& text, const std::string&) { errors.push_back(text); });
    }
    ~ContentTest() override { engine::Log::SetReceiver({}); }
    static engine::Engine::Options Options() {
        engine::Engine::Options options;
        options.output = engine::Engine::Output::None;
        options.contentFolder = "content";
        options.dataFolder = testing::TempDir();
        options.sound = false;
        return options;
    }
    std::vector<std::string> errors;
    engine::Engine engine{Options()};
};

TEST_F(ContentTest, EveryEffectShowsSomething) {
    const auto pictures = engine.assets().LoadBundleNow("com_ui_atlas");
    const auto landscapes = engine.assets().LoadBundleNow("bg_atlas");
    const auto cards = engine.assets().LoadBundleNow("cards_atlas");
    const auto prefabs = engine.assets().LoadBundleNow("prefabs");
    ASSERT_TRUE(pictures && landscapes && cards && prefabs);
    // Belongs to the game, which is not here.
    engine::Components::Add<engine::Component>("EnvironmentEffect4");
    const Json index = Json::parse(pack::ReadFile("content/bundles/prefabs/index.json").value());
    int effects = 0;
    for (const auto& [name, file] : index["templates"].items()) {
        if (!name.starts_with("particle") && !name.starts_with("environment")) continue;
        ++effects;
        engine::Object& effect = engine.scene().root().AddChild(prefabs->MakeTemplate(name));
        int most = 0;
        for (int frame = 0; frame < 30; ++frame) {
            engine.Frame(1 / 60.0);
            int count = 0;
            for (const auto* particles : effect.GetAllBelow<engine::Particles>(false)) count += particles->count();
            most = std::max(most, count);
        }
        EXPECT_GT(most, 0) << name;
        effect.Destroy();
    }
    EXPECT_GT(effects, 0);
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(ContentTest, EveryBundleLoads) {
    int sprites = 0;
    for (const auto& folder : std::filesystem::directory_iterator("content/bundles")) {
        const auto bundle = engine.assets().LoadBundleNow(folder.path().filename().string());
        ASSERT_TRUE(bundle) << folder.path();
        sprites += static_cast<int>(bundle->SpriteNames().size());
    }
    EXPECT_GT(sprites, 0);
    EXPECT_THAT(errors, IsEmpty());
}

}  // namespace
}  // namespace duskvale
