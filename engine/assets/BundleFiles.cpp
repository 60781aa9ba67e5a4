#include "engine/assets/BundleFiles.h"

#include <fstream>
#include <iterator>
#include <stdexcept>

#include "engine/base/Log.h"

namespace engine {
namespace {

std::string Need(const std::string& path) {
    std::optional<std::string> text = ReadWholeFile(path);
    if (!text) throw std::runtime_error("can't read " + path);
    return std::move(*text);
}

}  // namespace

std::optional<std::string> ReadWholeFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return std::nullopt;
    return std::string(std::istreambuf_iterator<char>(file), {});
}

std::optional<BundleFiles> BundleFiles::Read(const std::string& folder, std::atomic<float>& progress) try {
    BundleFiles files{folder, Json::parse(Need(folder + "/index.json")), {}, {}, {}};
    const Json none = Json::object();
    const auto part = [&](const char* name) { return files.index.value(name, none); };
    const Json pages = part("sprites").value("pages", Json::array());
    const Json texts = part("texts"), templates = part("templates");

    // Pictures take nearly all of the time.
    const float total = static_cast<float>(pages.size()) + 0.1f;
    for (const Json& page : pages) {
        const std::string path = folder + "/" + page.get<std::string>();
        std::optional<Pixels> pixels = DecodePicture(Need(path));
        if (!pixels) throw std::runtime_error(path + " is no picture");
        files.pages.push_back(std::move(*pixels));
        progress = static_cast<float>(files.pages.size()) / total;
    }
    for (const auto& [name, file] : texts.items()) files.texts[name] = Need(folder + "/" + file.get<std::string>());
    for (const auto& [name, file] : templates.items())
        files.templates[name] = Need(folder + "/" + file.get<std::string>());
    progress = 1;
    return files;
} catch (const std::exception& e) {
    Log::Error("the bundle in " + folder + " is broken: " + e.what());
    return std::nullopt;
}

}  // namespace engine
