/*
 * Gives a test a running engine with neither picture nor sound, whose time moves only by the
 * frames the test asks for. Content and saved data live in a folder of the test's own. Each tick
 * also drives FM, and log entries that are not plain gather in a list that tests can look at.
 * Helpers add pictures and bundles, write content files and post touches.
 */
#pragma once
#include <gmock/gmock.h>

#include <fstream>
#include <map>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "engine/draw/Image.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "game/framework/assets/AssetModule.h"
#include "game/framework/assets/ResLoadManager.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "tests/framework/CodeBundle.h"
#include "tests/framework/TestFolder.h"

namespace duskvale {

// A test with a living engine that draws nothing.
class Stage : public testing::Test {
  protected:
    Stage() {
        engine.onTick = [] { FM::Update(); };
        // The receiver holds this object, so the destructor has to take it away.
        engine::Log::SetReceiver([this](engine::LogKind kind, const std::string& text, const std::string&) {
            if (kind != engine::LogKind::Plain) complaints.push_back(text);
        });
    }
    // The body runs before the members go, so the session ends while the engine still lives.
    ~Stage() override {
        engine::Log::SetReceiver({});
        Session::EndGame();
    }
    // Runs while the engine member is being made, so it may use the folder but not the members
    // declared after it.
    engine::Engine::Options Undrawn() const {
        engine::Engine::Options options;
        options.output = engine::Engine::Output::None;
        options.contentFolder = folder.path;
        options.dataFolder = folder.path + "data";
        options.sound = false;
        return options;
    }

    engine::Object& Root() { return engine.scene().root(); }
    engine::Image& Picture(engine::Object& parent, const char* name, engine::Vec2 size = {100, 100}) {
        engine::Object& made = parent.AddChild(name);
        made.SetSize(size);
        engine::Image& image = made.Add<engine::Image>();
        image.touchTarget = true;
        return image;
    }
    static std::shared_ptr<CodeBundle> AddBundle(const char* name) { return CodeBundle::Of(name); }
    void Frames(int count = 1) {
        while (count-- > 0) engine.Frame(1.0 / 60);
    }
    // Takes a place measured from the middle of the canvas and turns it into screen units counted
    // from the corner. With a canvas 1000 wide and a screen 500 wide, x = 100 becomes (100 + 500)
    // * 0.5 = 300. The ratio of the widths serves both axes.
    void Post(engine::Input::Kind kind, engine::Vec2 at) {
        engine.input().Post({kind, (at + engine.canvas() / 2) * (engine.screen().x / engine.canvas().x)});
    }

    // Into the folder of the content.
    void Write(const std::string& file, const std::string& text) {
        std::filesystem::create_directories(std::filesystem::path(folder.path + file).parent_path());
        std::ofstream(folder.path + file) << text;
    }

    // Must stay ahead of the engine, whose options read its path.
    TestFolder folder;
    engine::Engine engine{Undrawn()};
    std::vector<std::string> complaints;
};

}  // namespace duskvale
