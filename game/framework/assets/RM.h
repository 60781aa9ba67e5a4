#pragma once
#include <memory>
#include <string>

#include "engine/draw/Sprite.h"
#include "engine/scene/Object.h"

namespace engine {
class Bundle;
class SoundClip;
}  // namespace engine

namespace duskvale {

// Everything that was loaded, by name: bundles, sprites, texts, sounds, and instances of templates, which are kept when
// they are given back and handed out again.
//
// An instance is the taker's until it gives it back under the same name. It waits out of sight, inactive, until it is
// moved to its place with Extends::SetParentInSpriteGroup. A used one comes as it was left.
class RM {
  public:
    using BundlePtr = std::shared_ptr<engine::Bundle>;

    static void AddBundle(BundlePtr bundle);
    static BundlePtr GetBundle(const std::string& name);
    // Also destroys the waiting instances that were made from it.
    static void RemoveBundle(const std::string& name);

    // A bundle with sprites is an atlas of its own name. Of equal sprite names the atlas added first wins.
    // With `cloneAll` each of its sprites is added by itself, and the atlas is not.
    static void AddAtlas(BundlePtr atlas, bool cloneAll = false);
    static void RemoveAtlas(const std::string& name, bool removeSprite);
    static void AddSprite(const std::string& name, const std::string& atlasName, engine::SpritePtr sprite);
    static void RemoveSprite(const std::string& atlasName);
    // None for an empty name, and, with a warning, for an unknown one.
    static engine::SpritePtr GetSprite(const std::string& name);

    // None when no bundle has the template.
    static engine::Object* GetPrefab(const std::string& name) { return GetRes(name); }
    template <class T>
    static T* GetPrefab(const std::string& name);
    // From one bundle, or from the first that has it.
    static engine::Object* GetRes(const std::string& name, const std::string& bundleName = {});
    static void BackToCache(const std::string& name, engine::Object& instance);
    // Makes that many instances in advance.
    static void CreateCache(const std::string& name, int count);
    static engine::Object* GetByCache(const std::string& name);  // never makes one
    static engine::Object& cacheCon();                           // where they wait

    static std::shared_ptr<engine::SoundClip> GetAudio(const std::string& name);
    // From the bundle "configs", or from the one that is there before all others.
    static const std::string* GetText(const std::string& name);
};

template <class T>
T* RM::GetPrefab(const std::string& name) {
    engine::Object* instance = GetPrefab(name);
    T* part = instance ? instance->template Get<T>() : nullptr;
    if (instance && !part) BackToCache(name, *instance);
    return part;
}

}  // namespace duskvale
