/*
 * Serves sprites, texts, sounds and templates out of maps that code fills, with no files behind
 * them. Of finds the bundle that RM knows by a name or registers a new one, so a test can fill its
 * maps and have code that asks RM meet them. A template is a function: each request makes a new
 * object and lets the function furnish it.
 */
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/assets/Assets.h"
#include "engine/scene/Object.h"
#include "game/framework/assets/RM.h"

namespace duskvale {

// A bundle whose templates and texts are written as code.
class CodeBundle : public engine::Bundle {
  public:
    // The one of that name, there from now on.
    static std::shared_ptr<CodeBundle> Of(const char* name) {
        // The cast also gives null for a bundle of another kind, so one is then added under that
        // name as well.
        auto bundle = std::dynamic_pointer_cast<CodeBundle>(RM::GetBundle(name));
        if (!bundle) RM::AddBundle(bundle = std::make_shared<CodeBundle>(name));
        return bundle;
    }

    explicit CodeBundle(std::string name) : name_(std::move(name)) {}
    const std::string& name() const override { return name_; }
    engine::SpritePtr FindSprite(std::string_view name) const override {
        const auto found = sprites.find(name);
        return found == sprites.end() ? nullptr : found->second;
    }
    std::vector<std::string> SpriteNames() const override { return {}; }
    std::unique_ptr<engine::Object> MakeTemplate(std::string_view name) const override {
        const auto found = templates.find(name);
        if (found == templates.end()) return nullptr;
        auto made = std::make_unique<engine::Object>(std::string(name));
        found->second(*made);
        return made;
    }
    const std::string* FindText(std::string_view name) const override {
        const auto found = texts.find(name);
        // The pointer leads into the map. Adding other texts leaves it valid, removing this one
        // does not.
        return found == texts.end() ? nullptr : &found->second;
    }
    std::shared_ptr<engine::SoundClip> FindSound(std::string_view name) const override {
        const auto found = sounds.find(name);
        return found == sounds.end() ? nullptr : found->second;
    }

    // std::less<> lets find take a string_view directly, without building a std::string for each
    // search.
    std::map<std::string, engine::SpritePtr, std::less<>> sprites;
    std::map<std::string, std::string, std::less<>> texts;
    std::map<std::string, std::shared_ptr<engine::SoundClip>, std::less<>> sounds;
    std::map<std::string, std::function<void(engine::Object&)>, std::less<>> templates;

  private:
    std::string name_;
};

}  // namespace duskvale
