#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <memory>
#include <regex>
#include <set>
#include <string>
#include <vector>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/scene/Object.h"
#include "game/board/BoardComponents.h"
#include "game/framework/Components.h"
#include "game/ui/UiComponents.h"

namespace duskvale {
namespace {

// With the game's own classes, which the packer does not know.
TEST(Templates, AreAllRight) {
    AddFrameworkComponents();
    AddBoardComponents();
    AddUiComponents();
    engine::Engine::Options options;
    options.output = engine::Engine::Output::None;
    options.contentFolder = "content";
    options.dataFolder = testing::TempDir();
    options.sound = false;
    engine::Engine engine(options);
    std::vector<std::string> errors;
    engine::Log::SetReceiver([&](engine::LogKind kind, const std::string& text, const std::string&) {
        if (kind == engine::LogKind::Error || kind == engine::LogKind::Exception) errors.push_back(text);
    });
    std::vector<std::shared_ptr<engine::Bundle>> bundles;
    for (const auto& folder : std::filesystem::directory_iterator("content/bundles"))
        bundles.push_back(engine.assets().LoadBundleNow(folder.path().filename().string()));
    // Pieces may point at what stands around them, so that they are built with those that use them.
    std::set<std::string> pieces;
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/bundles")) {
        if (file.path().parent_path().filename() != "templates") continue;
        std::ifstream in(file.path());
        const std::string text{std::istreambuf_iterator<char>(in), {}};
        const std::regex use(R"re("use": ?"(\w+)")re");
        for (std::sregex_iterator found(text.begin(), text.end(), use), end; found != end; ++found)
            pieces.insert((*found)[1]);
    }
    int built = 0;
    for (const auto& bundle : bundles) {
        const engine::Json index =
            engine::Json::parse(std::ifstream("content/bundles/" + bundle->name() + "/index.json"));
        const engine::Json templates = index.value("templates", engine::Json::object());
        for (const auto& [name, file] : templates.items()) {
            if (pieces.contains(name)) continue;
            engine::Log::Guard([&] { built += bundle->MakeTemplate(name) != nullptr; }, name + ": ");
        }
    }
    engine::Log::SetReceiver({});
    EXPECT_GT(built, 0);
    EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace
}  // namespace duskvale
