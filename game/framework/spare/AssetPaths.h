#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {
class Bundle;
}

namespace duskvale {

// Where files lie. All folders end with "/".
class AssetPaths {
  public:
    static std::string StreamPath();  // what came with the game
    static std::string CachePath();   // what it fetched
    static std::string DataPath();    // what it keeps
    // The address of a file: the fetched one, else the one that came with the game.
    static std::string GetFile(const std::string& file);
    // Also tells whether there is such a file.
    static std::string GetPath(const std::string& file, bool& exists);
};

// Bundles by name, for who does not want them known to RM.
class AssetsBundleUtil {
  public:
    using BundlePtr = std::shared_ptr<engine::Bundle>;

    // None, with a line in the log, when it cannot be read.
    static BundlePtr LoadAssetBundle(const std::string& name);
    static void LoadAssetBundleAsync(const std::string& name, std::function<void(bool isSuccess, BundlePtr)> done,
                                     std::function<void(float)> progress = {});
    // One after the other. `done` gets none for those that cannot be read.
    static void LoadAssetBundlesAsync(std::vector<std::string> names, std::function<void(std::vector<BundlePtr>)> done,
                                      std::function<void(float)> progress = {});
};

}  // namespace duskvale
