#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/framework/assets/ResLoadManager.h"

namespace duskvale {

// A group of bundles whose loading several may listen to. It uses the queue of ResLoadManager, but keeps its own
// account of what is loaded: a bundle that an earlier group brought is not in the result again.
class Loader {
  public:
    using ResType = ResLoadManager::ResType;
    using ResItem = ResLoadManager::ResItem;
    using ResConfig = ResLoadManager::ResConfig;
    using BundleList = ResLoadManager::BundleList;

    // Set both on what this returns. An empty group throws.
    static std::shared_ptr<Loader> LoadGroup(std::vector<ResConfig> cfgs);
    std::function<void(float)> OnProgress;  // from 0 to 1
    std::function<void(const std::vector<ResConfig>&, const BundleList&)> OnComplete;

    static bool CheckList(const std::vector<ResConfig>& cfgs);
    static void Unloaded(const std::string& path);

  private:
    void End(const std::vector<ResConfig>& cfgs, BundleList result);
};

}  // namespace duskvale
