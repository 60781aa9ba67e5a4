#include "engine/assets/BundleFiles.h"

#include <zlib.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <future>
#include <stdexcept>

#include "engine/base/Log.h"

namespace engine {
namespace {

// The files of a bundle, compared with the sums that the packer wrote beside them.
class Reader {
  public:
    explicit Reader(std::string folder) : folder_(std::move(folder)) {
        if (const auto sums = ReadWholeFile(folder_ + "/" + BundleFiles::sumsFile)) sums_ = Json::parse(*sums);
    }
    std::string Need(const std::string& file) const {
        std::optional<std::string> bytes = ReadWholeFile(folder_ + "/" + file);
        if (!bytes) throw std::runtime_error("can't read " + file);
        if (const auto sum = sums_.find(file); sum != sums_.end() && *sum != BundleFiles::Sum(*bytes))
            throw std::runtime_error(file + " is damaged");
        return std::move(*bytes);
    }
    const std::string& folder() const { return folder_; }

  private:
    std::string folder_;
    Json sums_ = Json::object();
};

Pixels Decode(const Reader& files, const std::string& file) {
    std::optional<Pixels> pixels = DecodePicture(files.Need(file));
    if (!pixels) throw std::runtime_error(file + " is no picture");
    return std::move(*pixels);
}

// How many pixels the finest sprite of each page has for one canvas unit.
std::vector<float> DetailOf(const Json& items, size_t pages) {
    std::vector<float> finest(pages);
    for (const Json& item : items) {
        float& page = finest.at(item.value("page", size_t{0}));
        page = std::max(page, item.at("at").at(2).get<float>() / item.at("size").at(0).get<float>());
    }
    return finest;
}

// A page that is decoded when it is first shown.
bool IsLater(const Json& page) {
    return page.is_object();
}

BundleFiles::Page ReadPage(const std::shared_ptr<const Reader>& reader, const Json& entry, float detail) {
    const bool isLater = IsLater(entry);
    const std::string file = (isLater ? entry.at("later") : entry).get<std::string>();
    BundleFiles::Page page{{0, 0, detail, {}}, {}};
    if (isLater) {
        reader->Need(file);  // so that damage is known now
        page.source.width = entry.at("size").at(0);
        page.source.height = entry.at("size").at(1);
    } else {
        Pixels pixels = Decode(*reader, file);
        page.source.width = pixels.width;
        page.source.height = pixels.height;
        page.sizes = Texture::Shrink(std::move(pixels), page.source.Share());
    }
    page.source.load = [reader, file](float share) -> Texture::Sizes {
        try {
            return Texture::Shrink(Decode(*reader, file), share);
        } catch (const std::exception& e) {
            Log::Error("a picture of " + reader->folder() + " is lost: " + e.what());
            return {};
        }
    };
    return page;
}

}  // namespace

std::optional<std::string> ReadWholeFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return std::nullopt;
    std::string text(static_cast<size_t>(std::filesystem::file_size(path)), '\0');
    file.read(text.data(), static_cast<std::streamsize>(text.size()));
    return text;
}

uint32_t BundleFiles::Sum(std::string_view bytes) {
    return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

std::optional<BundleFiles> BundleFiles::Read(const std::string& folder, std::atomic<float>& progress) try {
    const auto reader = std::make_shared<const Reader>(folder);
    BundleFiles files{folder, Json::parse(reader->Need("index.json")), {}, {}, {}};
    const Json none = Json::object();
    const auto part = [&](const char* name) { return files.index.value(name, none); };
    const Json pages = part("sprites").value("pages", Json::array());
    const Json sprites = part("sprites").value("items", none);
    const Json texts = part("texts"), templates = part("templates");

    // Pictures take nearly all of the time, so they are decoded side by side.
    const float share = 1 / (static_cast<float>(pages.size()) + 0.1f);
    const std::vector<float> detail = DetailOf(sprites, pages.size());
    std::vector<std::future<Page>> decoding;
    for (size_t i = 0; i < pages.size(); ++i)
        decoding.push_back(std::async(IsLater(pages[i]) ? std::launch::deferred : std::launch::async,
                                      [&, i] { return ReadPage(reader, pages[i], detail[i]); }));
    for (auto& page : decoding) {
        files.pages.push_back(page.get());
        progress = progress + share;
    }
    for (const auto& [name, file] : texts.items()) files.texts[name] = reader->Need(file.get<std::string>());
    for (const auto& [name, file] : templates.items()) files.templates[name] = reader->Need(file.get<std::string>());
    progress = 1;
    return files;
} catch (const std::exception& e) {
    Log::Error("the bundle in " + folder + " is broken: " + e.what());
    return std::nullopt;
}

}  // namespace engine
