#pragma once
#include <atomic>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "engine/draw/Picture.h"

namespace engine {

// What lies in a bundle's folder, read and decoded. Any thread may read it.
struct BundleFiles {
    std::string folder;
    Json index;
    std::vector<Pixels> pages;                                         // of the atlas
    std::map<std::string, std::string, std::less<>> texts, templates;  // by name

    // None, with a line in the log, when something can't be read. `progress` goes from 0 to 1.
    static std::optional<BundleFiles> Read(const std::string& folder, std::atomic<float>& progress);
};

// The whole file; none when it can't be read.
std::optional<std::string> ReadWholeFile(const std::string& path);

}  // namespace engine
