#pragma once
#include <atomic>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Json.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Texture.h"

namespace engine {

// What lies in a bundle's folder, read and decoded. Any thread may read it.
struct BundleFiles {
    // Of the atlas.
    struct Page {
        Texture::Source source;
        Texture::Sizes sizes;  // none: to be loaded when it is first shown
    };
    std::string folder;
    Json index;
    std::vector<Page> pages;
    std::map<std::string, std::string, std::less<>> texts, templates;  // by name

    // Beside the index lies {"<file>": its sum}, by which damage is known. Files without a sum are taken as they are.
    static constexpr const char* sumsFile = "sums.json";
    static uint32_t Sum(std::string_view bytes);

    // None, with a line in the log, when something can't be read. `progress` goes from 0 to 1.
    static std::optional<BundleFiles> Read(const std::string& folder, std::atomic<float>& progress);
};

// The whole file; none when it can't be read.
std::optional<std::string> ReadWholeFile(const std::string& path);

}  // namespace engine
