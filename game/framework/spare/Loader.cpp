#include "game/framework/spare/Loader.h"

#include <algorithm>
#include <set>

#include "engine/base/Log.h"
#include "game/framework/base/Session.h"

namespace duskvale {
namespace {

PerGame<std::set<std::string>> loadCompleted;

}  // namespace

std::shared_ptr<Loader> Loader::LoadGroup(std::vector<ResConfig> cfgs) {
    const auto loader = std::make_shared<Loader>();
    for (const ResConfig& cfg : cfgs)
        if (!loadCompleted->contains(cfg.path)) engine::Log::Info("加载资源:" + cfg.path);
    ResLoadManager::LoadGroup(
        cfgs, [loader, cfgs](const BundleList& bundles) { loader->End(cfgs, bundles); },
        [loader](float part) {
            if (loader->OnProgress) loader->OnProgress(part);
        });
    return loader;
}

void Loader::End(const std::vector<ResConfig>& cfgs, BundleList result) {
    for (std::size_t i = 0; i < cfgs.size(); ++i)
        if (result[i] && !loadCompleted->insert(cfgs[i].path).second) result[i] = nullptr;
    if (OnComplete) OnComplete(cfgs, result);
}

bool Loader::CheckList(const std::vector<ResConfig>& cfgs) {
    return std::all_of(cfgs.begin(), cfgs.end(), [](const auto& cfg) { return loadCompleted->contains(cfg.path); });
}

void Loader::Unloaded(const std::string& path) {
    loadCompleted->erase(path);
    ResLoadManager::Unloaded(path);
}

}  // namespace duskvale
