#include "engine/assets/BundleFiles.h"

#include <zlib.h>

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

  private:
    std::string folder_;
    Json sums_ = Json::object();
};

BundleFiles::Page ReadPage(const Reader& files, const Json& page) {
    if (page.is_object())
        return {{}, files.Need(page.at("later").get<std::string>()), page.at("size").at(0), page.at("size").at(1)};
    const std::string file = page.get<std::string>();
    std::optional<Pixels> pixels = DecodePicture(files.Need(file));
    if (!pixels) throw std::runtime_error(file + " is no picture");
    return {Texture::Shrink(std::move(*pixels)), {}};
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

TexturePtr BundleFiles::Page::MakeTexture() && {
    if (!sizes.empty()) return std::make_shared<Texture>(sizes);
    return std::make_shared<Texture>(width, height, [packed = std::move(later)]() -> Texture::Sizes {
        if (std::optional<Pixels> pixels = DecodePicture(packed)) return Texture::Shrink(std::move(*pixels));
        Log::Error("a picture is damaged");
        return {};
    });
}

std::optional<BundleFiles> BundleFiles::Read(const std::string& folder, std::atomic<float>& progress) try {
    const Reader reader(folder);
    BundleFiles files{folder, Json::parse(reader.Need("index.json")), {}, {}, {}};
    const Json none = Json::object();
    const auto part = [&](const char* name) { return files.index.value(name, none); };
    const Json pages = part("sprites").value("pages", Json::array());
    const Json texts = part("texts"), templates = part("templates");

    // Pictures take nearly all of the time, so they are decoded side by side.
    const float share = 1 / (static_cast<float>(pages.size()) + 0.1f);
    std::vector<std::future<Page>> decoding;
    for (const Json& page : pages)
        decoding.push_back(std::async(std::launch::async, [&reader, &page] { return ReadPage(reader, page); }));
    for (auto& page : decoding) {
        files.pages.push_back(page.get());
        progress = progress + share;
    }
    for (const auto& [name, file] : texts.items()) files.texts[name] = reader.Need(file.get<std::string>());
    for (const auto& [name, file] : templates.items()) files.templates[name] = reader.Need(file.get<std::string>());
    progress = 1;
    return files;
} catch (const std::exception& e) {
    Log::Error("the bundle in " + folder + " is broken: " + e.what());
    return std::nullopt;
}

}  // namespace engine
