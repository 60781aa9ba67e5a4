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
#include "game/framework/time/FM.h"
#include "tests/framework/TestFolder.h"

namespace duskvale {

// A bundle of templates that are written as code.
class CodeBundle : public engine::Bundle {
  public:
    explicit CodeBundle(std::string name) : name_(std::move(name)) {}
    const std::string& name() const override { return name_; }
    engine::SpritePtr FindSprite(std::string_view name) const override {
        const auto found = sprites.find(name);
        return found == sprites.end() ? nullptr : found->second;
    }
    std::vector<std::string> SpriteNames() const override { return {}; }
    bool HasTemplate(std::string_view name) const override { return templates.contains(name); }
    std::unique_ptr<engine::Object> MakeTemplate(std::string_view name) const override {
        const auto found = templates.find(name);
        if (found == templates.end()) return nullptr;
        auto made = std::make_unique<engine::Object>(std::string(name));
        found->second(*made);
        return made;
    }
    const std::string* FindText(std::string_view name) const override {
        const auto found = texts.find(name);
        return found == texts.end() ? nullptr : &found->second;
    }
    std::shared_ptr<engine::SoundClip> FindSound(std::string_view name) const override {
        const auto found = sounds.find(name);
        return found == sounds.end() ? nullptr : found->second;
    }

    std::map<std::string, engine::SpritePtr, std::less<>> sprites;
    std::map<std::string, std::string, std::less<>> texts;
    std::map<std::string, std::shared_ptr<engine::SoundClip>, std::less<>> sounds;
    std::map<std::string, std::function<void(engine::Object&)>, std::less<>> templates;

  private:
    std::string name_;
};

// A test with a living engine that draws nothing.
class Stage : public testing::Test {
  protected:
    Stage() {
        engine.onTick = [] { FM::Update(); };
        engine::Log::SetReceiver([this](engine::LogKind kind, const std::string& text, const std::string&) {
            if (kind != engine::LogKind::Plain) complaints.push_back(text);
        });
    }
    ~Stage() override {
        engine::Log::SetReceiver({});
        ResLoadManager::Reset();
        AssetModule::Reset();
        RM::Reset();
        FM::Reset();
    }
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
    std::shared_ptr<CodeBundle> AddBundle(const char* name) {
        auto bundle = std::make_shared<CodeBundle>(name);
        RM::AddBundle(bundle);
        return bundle;
    }
    void Frames(int count = 1) {
        while (count-- > 0) engine.Frame(1.0 / 60);
    }
    void Post(engine::Input::Kind kind, engine::Vec2 at) {
        engine.input().Post({kind, (at + engine.canvas() / 2) * (engine.screen().x / engine.canvas().x)});
    }

    // Into the folder of the content.
    void Write(const std::string& file, const std::string& text) {
        std::filesystem::create_directories(std::filesystem::path(folder.path + file).parent_path());
        std::ofstream(folder.path + file) << text;
    }

    TestFolder folder;
    engine::Engine engine{Undrawn()};
    std::vector<std::string> complaints;
};

}  // namespace duskvale
