#include "game/framework/spare/AssetPaths.h"

#include <filesystem>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "game/framework/base/Global.h"

namespace duskvale {
namespace {

constexpr const char* scheme = "file://";

// The state of LoadAssetBundlesAsync.
struct Row {
    std::vector<std::string> names;
    std::function<void(std::vector<AssetsBundleUtil::BundlePtr>)> done;
    std::function<void(float)> progress;
    std::vector<AssetsBundleUtil::BundlePtr> loaded = {};
};

void LoadNext(const std::shared_ptr<Row>& row) {
    const std::size_t at = row->loaded.size(), all = row->names.size();
    if (at == all) return row->done(std::move(row->loaded));
    AssetsBundleUtil::LoadAssetBundleAsync(
        row->names[at],
        [row](bool, AssetsBundleUtil::BundlePtr bundle) {
            row->loaded.push_back(std::move(bundle));
            LoadNext(row);
        },
        [row, at, all](float part) {
            if (row->progress) row->progress((static_cast<float>(at) + part) / static_cast<float>(all));
        });
}

}  // namespace

std::string AssetPaths::StreamPath() {
    return (std::filesystem::path(engine::Engine::Get().options().contentFolder) / "").string();
}

std::string AssetPaths::CachePath() {
    return Global::savePath + "cache/";
}

std::string AssetPaths::DataPath() {
    return Global::savePath + "data/";
}

std::string AssetPaths::GetFile(const std::string& file) {
    const std::string fetched = CachePath() + file;
    return scheme + (std::filesystem::exists(fetched) ? fetched : StreamPath() + file);
}

std::string AssetPaths::GetPath(const std::string& file, bool& exists) {
    const std::string path = GetFile(file);
    engine::Log::Info("check file at:" + path + " file:" + file);
    exists = std::filesystem::exists(path.substr(std::string_view(scheme).size()));
    return path;
}

AssetsBundleUtil::BundlePtr AssetsBundleUtil::LoadAssetBundle(const std::string& name) {
    return engine::Engine::Get().assets().LoadBundleNow(name);
}

void AssetsBundleUtil::LoadAssetBundleAsync(const std::string& name, std::function<void(bool, BundlePtr)> done,
                                            std::function<void(float)> progress) {
    engine::Engine::Get().assets().LoadBundle(
        name, progress ? progress : [](float) {},
        [done = std::move(done), progress](BundlePtr bundle) {
            if (progress) progress(1);
            const bool isSuccess = bundle != nullptr;
            done(isSuccess, std::move(bundle));
        });
}

void AssetsBundleUtil::LoadAssetBundlesAsync(std::vector<std::string> names,
                                             std::function<void(std::vector<BundlePtr>)> done,
                                             std::function<void(float)> progress) {
    LoadNext(std::make_shared<Row>(Row{std::move(names), std::move(done), std::move(progress)}));
}

}  // namespace duskvale
