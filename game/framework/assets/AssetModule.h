#pragma once
#include <string>

#include "engine/draw/Material.h"
#include "game/framework/assets/RM.h"

namespace duskvale {

// What most code asks for assets, and copies of materials that their takers may change.
class AssetModule {
  public:
    static engine::SpritePtr GetSprite(const std::string& name) { return RM::GetSprite(name); }
    static engine::Object* GetPrefab(const std::string& name) { return RM::GetPrefab(name); }
    template <class T>
    static T* GetPrefab(const std::string& name) {
        return RM::GetPrefab<T>(name);
    }
    static void BackPrefab(const std::string& name, engine::Object& instance) { RM::BackToCache(name, instance); }

    // A copy, named after its path with "$CacheClone" at the end; none when there is no such material.
    static engine::MaterialPtr GetMaterial(const std::string& path);
    // Takes such copies back to use them again; ignores all others.
    static void BackMaterial(const engine::MaterialPtr& material);
};

}  // namespace duskvale
