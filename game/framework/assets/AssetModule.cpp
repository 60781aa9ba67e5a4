#include "game/framework/assets/AssetModule.h"

#include <algorithm>
#include <map>
#include <vector>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "game/framework/base/Session.h"

namespace duskvale {
namespace {

const std::string cloneMark = "$CacheClone";

// Idle copies by their shader.
PerGame<std::map<std::string, std::vector<engine::MaterialPtr>>> materials;

}  // namespace

engine::MaterialPtr AssetModule::GetMaterial(const std::string& path) {
    const engine::MaterialPtr loaded = engine::Engine::Get().assets().FindMaterial(path);
    if (!loaded) return nullptr;
    std::vector<engine::MaterialPtr>& idle = (*materials)[loaded->shader];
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
    std::vector<engine::MaterialPtr>& idle = (*materials)[material->shader];
    if (std::find(idle.begin(), idle.end(), material) == idle.end()) idle.push_back(material);
}

}  // namespace duskvale
