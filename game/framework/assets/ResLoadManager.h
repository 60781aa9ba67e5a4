#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {
class Bundle;
}

namespace duskvale {

// Loads groups of bundles, one group after the other, and makes them known to RM in their order. A bundle that is there
// already is not loaded again.
class ResLoadManager {
  public:
    enum class ResType { Sprite = 1 };
    // Something in a bundle that RM shall know by name: a `Sprite` is the atlas of its sprites.
    struct ResItem {
        std::string name;
        ResType type = ResType::Sprite;
    };
    struct ResConfig {
        std::string path;  // the bundle's name
        std::vector<ResItem> caches = {};
        bool unload = false;  // goes with the window that asked for it
    };
    using BundleList = std::vector<std::shared_ptr<engine::Bundle>>;

    // `onComplete` runs once, in a later frame, with a bundle for each entry: none where one could not be loaded.
    // `onProcess` hears how far the group is, from 0 to 1. An empty group throws.
    static void LoadGroup(std::vector<ResConfig> cfgs, std::function<void(const BundleList&)> onComplete,
                          std::function<void(float)> onProcess = {});
    // Whether all are loaded.
    static bool CheckList(const std::vector<ResConfig>& cfgs);
    // Forgets a bundle, so that it will be loaded anew.
    static void Unloaded(const std::string& path);
};

}  // namespace duskvale
