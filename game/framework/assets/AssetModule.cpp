#include "game/framework/assets/AssetModule.h"

#include <algorithm>
#include <map>
#include <vector>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"

namespace duskvale {
namespace {

const std::string cloneMark = "$CacheClone";

// Idle copies by their shader.
std::map<std::string, std::vector<engine::MaterialPtr>>& Materials() {
    static std::map<std::string, std::vector<engine::MaterialPtr>> materials;
    return materials;
}

}  // namespace

engine::MaterialPtr AssetModule::GetMaterial(const std::string& path) {
    const engine::MaterialPtr loaded = engine::Engine::Get().assets().FindMaterial(path);
    if (!loaded) return nullptr;
    std::vector<engine::MaterialPtr>& idle = Materials()[loaded->shader];
    engine::MaterialPtr copy;
    if (idle.empty()) {
        copy = std::make_shared<engine::Material>();
    } else {
        copy = idle.front();
        idle.erase(idle.begin());
    }
    *copy = *loaded;
    copy->name = path + cloneMark;
    return copy;
}

void AssetModule::BackMaterial(const engine::MaterialPtr& material) {
    if (!material || !material->name.ends_with(cloneMark)) return;
    std::vector<engine::MaterialPtr>& idle = Materials()[material->shader];
    if (std::find(idle.begin(), idle.end(), material) == idle.end()) idle.push_back(material);
}

void AssetModule::Reset() {
    Materials().clear();
}

}  // namespace duskvale
