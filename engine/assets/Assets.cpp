#include "engine/assets/Assets.h"

#include <chrono>
#include <filesystem>
#include <future>
#include <map>

#include "engine/assets/BundleFiles.h"
#include "engine/assets/Fields.h"
#include "engine/assets/Template.h"
#include "engine/assets/TemplateText.h"
#include "engine/audio/SoundClip.h"
#include "engine/base/Log.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Object.h"

namespace engine {
namespace {

class LoadedBundle;

class LoadedAssets : public Assets {
  public:
    LoadedAssets(std::string contentFolder, std::string dataFolder)
        : contentFolder_(std::move(contentFolder)), dataFolder_(std::move(dataFolder)) {}

    void LoadBundle(const std::string& name, std::function<void(float)> progress,
                    std::function<void(std::shared_ptr<Bundle>)> done) override;
    std::shared_ptr<Bundle> LoadBundleNow(const std::string& name) override;
    bool IsLoading() const override { return !loading_.empty(); }
    void Frame() override;

    SpritePtr FindSprite(std::string_view name) override;
    MaterialPtr FindMaterial(std::string_view path) override;
    SpritePtr MissingSprite() override;
    MaterialPtr LoadMaterial(std::string_view path) override;
    SpritePtr DecodePicture(std::string_view bytes, std::string name) override;
    const Json* FindPiece(std::string_view name);

  private:
    struct Loading {
        std::string name;
        std::function<void(float)> progress;
        std::function<void(std::shared_ptr<Bundle>)> done;
        std::atomic<float> part = 0;
        std::future<std::optional<BundleFiles>> files;  // goes first: it waits for the thread that writes `part`
    };
    // Where the bundle may lie, best place first.
    std::vector<std::string> FoldersOf(const std::string& name) const;
    static std::optional<BundleFiles> Read(const std::vector<std::string>& folders, std::atomic<float>& progress);
    std::shared_ptr<Bundle> Keep(const std::string& name, std::optional<BundleFiles> files);
    template <class F>
    void EachBundle(F&& visit);  // until it returns true

    std::string contentFolder_, dataFolder_;
    std::vector<std::unique_ptr<Loading>> loading_;
    std::vector<std::weak_ptr<LoadedBundle>> bundles_;
    std::map<std::string, Json, std::less<>> materialFiles_;
    std::map<std::string, MaterialPtr, std::less<>> materials_;
    SpritePtr missing_;
};

class LoadedBundle : public Bundle {
  public:
    LoadedBundle(std::string name, BundleFiles files, LoadedAssets& assets)
        : name_(std::move(name)), folder_(files.folder), assets_(assets), texts_(std::move(files.texts)) {
        for (auto& [each, text] : files.templates) templates_[each].text = std::move(text);
        if (const auto sounds = files.index.find("sounds"); sounds != files.index.end()) soundIndex_ = *sounds;
        if (const auto sprites = files.index.find("sprites"); sprites != files.index.end())
            CutSprites(*sprites, files.pages);
    }

    const std::string& name() const override { return name_; }

    SpritePtr FindSprite(std::string_view name) const override {
        const auto found = sprites_.find(name);
        return found == sprites_.end() ? nullptr : found->second;
    }

    std::vector<std::string> SpriteNames() const override {
        std::vector<std::string> names;
        for (const auto& [name, sprite] : sprites_) names.push_back(name);
        return names;
    }

    std::unique_ptr<Object> MakeTemplate(std::string_view name) const override {
        const auto found = templates_.find(name);
        if (found == templates_.end()) return nullptr;
        if (!found->second.complete) {
            const Json* source = FindPiece(name);
            found->second.whole = JoinPieces(
                *source, [this](std::string_view piece) { return FindPieceAnywhere(piece); }, found->second.complete);
        }
        std::unique_ptr<Object> made = BuildTemplate(found->second.whole, assets_);
        if (made->name.empty()) made->name = name;
        return made;
    }

    const std::string* FindText(std::string_view name) const override {
        const auto found = texts_.find(name);
        return found == texts_.end() ? nullptr : &found->second;
    }

    std::shared_ptr<SoundClip> FindSound(std::string_view name) const override {
        if (const auto known = sounds_.find(name); known != sounds_.end()) return known->second;
        const auto entry = soundIndex_.find(name);
        if (entry == soundIndex_.end()) return nullptr;
        auto clip =
            SoundClip::Load(std::string(name), folder_ + "/" + entry->value("file", ""), entry->value("volume", 1.f));
        sounds_.emplace(name, clip);
        return clip;
    }

    // A template as it was written; none: not in this bundle.
    const Json* FindPiece(std::string_view name) const {
        const auto found = templates_.find(name);
        if (found == templates_.end()) return nullptr;
        Template& piece = found->second;
        if (piece.source.is_null()) {
            try {
                piece.source = ParseTemplate(piece.text, "templates/" + found->first + ".json");
            } catch (const std::exception& e) {
                Log::Error(e.what());
                piece.source = {{"use", "(broken)"}};  // which nobody has, so that a placeholder shows
            }
            piece.text = {};
        }
        return &piece.source;
    }

  private:
    struct Template {
        std::string text;
        Json source;  // parsed when it is first needed
        Json whole;
        bool complete = false;
    };

    const Json* FindPieceAnywhere(std::string_view name) const {
        const Json* own = FindPiece(name);
        return own ? own : assets_.FindPiece(name);
    }

    void CutSprites(const Json& index, std::vector<BundleFiles::Page>& pages) {
        std::vector<TexturePtr> textures;
        for (BundleFiles::Page& page : pages)
            textures.push_back(std::make_shared<Texture>(std::move(page.source), page.sizes));
        for (const auto& [name, item] : index.at("items").items()) {
            auto sprite = std::make_shared<Sprite>();
            sprite->name = name;
            sprite->texture = textures.at(item.value("page", 0u));
            const auto at = item.at("at").get<std::vector<float>>();
            const auto size = item.at("size").get<std::vector<float>>();
            const auto border = item.value("border", std::vector<float>(4));
            const float width = static_cast<float>(sprite->texture->width());
            const float height = static_cast<float>(sprite->texture->height());
            sprite->uv = {at.at(0) / width, at.at(1) / height, at.at(2) / width, at.at(3) / height};
            sprite->size = {size.at(0), size.at(1)};
            sprite->left = border.at(0);
            sprite->top = border.at(1);
            sprite->right = border.at(2);
            sprite->bottom = border.at(3);
            if (const auto solid = item.value("solid", std::vector<float>()); !solid.empty())
                sprite->solid = {solid.at(0) / at[2], 1 - (solid.at(1) + solid.at(3)) / at[3], solid[2] / at[2],
                                 solid[3] / at[3]};
            sprites_[name] = std::move(sprite);
        }
    }

    std::string name_, folder_;
    LoadedAssets& assets_;
    std::map<std::string, SpritePtr, std::less<>> sprites_;
    std::map<std::string, std::string, std::less<>> texts_;
    mutable std::map<std::string, Template, std::less<>> templates_;
    mutable std::map<std::string, std::shared_ptr<SoundClip>, std::less<>> sounds_;
    Json soundIndex_ = Json::object();
};

// --- Bundles

std::vector<std::string> LoadedAssets::FoldersOf(const std::string& name) const {
    std::vector<std::string> folders;
    const std::string kept = dataFolder_ + "/cache/bundles/" + name;
    if (std::filesystem::exists(kept + "/index.json")) folders.push_back(kept);
    folders.push_back(contentFolder_ + "/bundles/" + name);
    return folders;
}

std::optional<BundleFiles> LoadedAssets::Read(const std::vector<std::string>& folders, std::atomic<float>& progress) {
    std::optional<BundleFiles> files;
    for (const std::string& folder : folders)
        if (!files) files = BundleFiles::Read(folder, progress);
    return files;
}

std::shared_ptr<Bundle> LoadedAssets::Keep(const std::string& name, std::optional<BundleFiles> files) {
    if (!files) return nullptr;
    try {
        auto bundle = std::make_shared<LoadedBundle>(name, std::move(*files), *this);
        std::erase_if(bundles_, [](const auto& each) { return each.expired(); });
        bundles_.push_back(bundle);
        return bundle;
    } catch (const std::exception& e) {
        Log::Error("the index of the bundle \"" + name + "\" is broken: " + e.what());
        return nullptr;
    }
}

std::shared_ptr<Bundle> LoadedAssets::LoadBundleNow(const std::string& name) {
    std::atomic<float> progress;
    return Keep(name, Read(FoldersOf(name), progress));
}

void LoadedAssets::LoadBundle(const std::string& name, std::function<void(float)> progress,
                              std::function<void(std::shared_ptr<Bundle>)> done) {
    auto loading = std::make_unique<Loading>();
    loading->name = name;
    loading->progress = std::move(progress);
    loading->done = std::move(done);
    loading->files = std::async(std::launch::async,
                                [folders = FoldersOf(name), part = &loading->part] { return Read(folders, *part); });
    loading_.push_back(std::move(loading));
}

void LoadedAssets::Frame() {
    // By index: callbacks may ask for more.
    for (size_t i = 0; i < loading_.size();) {
        Loading& loading = *loading_[i];
        if (loading.progress) loading.progress(loading.part);
        if (loading.files.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
            ++i;
            continue;
        }
        const std::unique_ptr<Loading> ready = std::move(loading_[i]);
        loading_.erase(loading_.begin() + static_cast<std::ptrdiff_t>(i));
        const std::shared_ptr<Bundle> bundle = Keep(ready->name, ready->files.get());
        if (ready->done) ready->done(bundle);
    }
}

template <class F>
void LoadedAssets::EachBundle(F&& visit) {
    for (size_t i = 0; i < bundles_.size(); ++i)
        if (const auto bundle = bundles_[i].lock(); bundle && visit(*bundle)) return;
}

const Json* LoadedAssets::FindPiece(std::string_view name) {
    const Json* found = nullptr;
    EachBundle([&](const LoadedBundle& bundle) { return (found = bundle.FindPiece(name)) != nullptr; });
    return found;
}

// --- Sprites

SpritePtr LoadedAssets::FindSprite(std::string_view name) {
    SpritePtr found;
    EachBundle([&](const LoadedBundle& bundle) { return (found = bundle.FindSprite(name)) != nullptr; });
    return found;
}

SpritePtr LoadedAssets::MissingSprite() {
    if (missing_) return missing_;
    constexpr int size = 8;
    Pixels pixels{size, size, {}};
    for (int i = 0; i < size * size; ++i) {
        const bool dark = (i % size / 2 + i / size / 2) % 2 != 0;
        const uint8_t color[] = {255, 0, 255, 255}, other[] = {20, 0, 20, 255};
        pixels.rgba.insert(pixels.rgba.end(), dark ? other : color, (dark ? other : color) + 4);
    }
    auto sprite = std::make_shared<Sprite>();
    sprite->name = "missing";
    sprite->texture = std::make_shared<Texture>(pixels);
    sprite->uv = {0, 0, 1, 1};
    sprite->size = {64, 64};
    return missing_ = std::move(sprite);
}

SpritePtr LoadedAssets::DecodePicture(std::string_view bytes, std::string name) {
    const std::optional<Pixels> pixels = engine::DecodePicture(bytes);
    if (!pixels) return nullptr;
    auto sprite = std::make_shared<Sprite>();
    sprite->name = std::move(name);
    sprite->texture = std::make_shared<Texture>(*pixels);
    sprite->uv = {0, 0, 1, 1};
    sprite->size = {static_cast<float>(pixels->width), static_cast<float>(pixels->height)};
    sprite->pivot = {0, 0};
    return sprite;
}

// --- Materials

MaterialPtr LoadedAssets::LoadMaterial(std::string_view path) {
    const size_t slash = path.rfind('/');
    if (slash == std::string_view::npos) return nullptr;
    const std::string file = std::string(path.substr(0, slash)) + ".json";
    if (!materialFiles_.contains(file)) {
        Json& json = materialFiles_[file] = Json::object();
        try {
            if (const auto text = ReadWholeFile(contentFolder_ + "/" + file)) json = ParseTemplate(*text, file);
        } catch (const std::exception& e) {
            Log::Error(e.what());
        }
    }
    const Json& all = materialFiles_.at(file);
    const std::string name(path.substr(slash + 1));
    const auto entry = all.find(name);
    if (entry == all.end() || name == linesKey) return nullptr;

    auto material = std::make_shared<Material>();
    material->name = path;
    try {
        material->shader = entry->at("shader").get<std::string>();
        const Json values = entry->value("values", Json::object());
        for (const auto& [key, value] : values.items()) {
            if (key == linesKey) continue;
            Material::Value& target = material->values[key];
            if (value.is_number())
                target = value.get<float>();
            else if (value.is_array() && value.size() == 2)
                target = ReadVec2(value);
            else if (value.is_array() || value.get<std::string>().starts_with('#'))
                target = ReadColor(value);
            else if (SpritePtr sprite = FindSprite(value.get<std::string>()))
                target = std::move(sprite);
            else
                throw std::invalid_argument("no sprite \"" + value.get<std::string>() + "\"");
        }
    } catch (const std::exception& e) {
        Log::Error(PlaceOf(all, name) + ": " + e.what());
    }
    return material;
}

MaterialPtr LoadedAssets::FindMaterial(std::string_view path) {
    if (const auto known = materials_.find(path); known != materials_.end()) return known->second;
    MaterialPtr material = LoadMaterial(path);
    if (material) materials_.emplace(path, material);
    return material;
}

}  // namespace

std::unique_ptr<Assets> MakeAssets(std::string contentFolder, std::string dataFolder) {
    return std::make_unique<LoadedAssets>(std::move(contentFolder), std::move(dataFolder));
}

}  // namespace engine
