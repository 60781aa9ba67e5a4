#include "tools/pack/Store.h"

#include <cstdint>
#include <cstdio>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <thread>
#include <vector>

namespace duskvale::pack {

std::string Fingerprint(std::initializer_list<std::string_view> parts) {
    // Two independent 64-bit FNV-1a sums: chance collisions among some thousand recipes don't happen.
    uint64_t a = 14695981039346656037u, b = 0x9e3779b97f4a7c15u;
    auto add = [&](unsigned char byte) {
        a = (a ^ byte) * 1099511628211u;
        b = (b ^ byte) * 0x100000001b3u + 0x632be59bd9b4e019u;
    };
    for (std::string_view part : parts) {
        for (char byte : part) add(static_cast<unsigned char>(byte));
        for (size_t length = part.size(), i = 0; i < 8; ++i) add(static_cast<unsigned char>(length >> (8 * i)));
    }
    char text[33];
    std::snprintf(text, sizeof text, "%016llx%016llx", static_cast<unsigned long long>(a),
                  static_cast<unsigned long long>(b));
    return text;
}

void WriteFile(const std::filesystem::path& path, std::string_view bytes) {
    std::filesystem::create_directories(path.parent_path());
    const auto thread = std::hash<std::thread::id>()(std::this_thread::get_id());
    const std::filesystem::path half = path.string() + "." + std::to_string(thread) + ".part";
    std::ofstream out(half, std::ios::binary);
    out.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    out.close();
    if (!out) throw std::runtime_error("can't write " + path.string());
    std::filesystem::rename(half, path);
}

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
    std::ifstream in(path, std::ios::binary | std::ios::ate);
    if (!in) return std::nullopt;
    std::string bytes(static_cast<size_t>(in.tellg()), '\0');
    in.seekg(0);
    in.read(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    if (!in) return std::nullopt;
    return bytes;
}

Store::Store(std::filesystem::path folder) : folder_(std::move(folder)) {
    std::filesystem::create_directories(folder_);
}

void Store::Use(const std::string& key) {
    std::lock_guard lock(mutex_);
    used_.insert(key);
}

bool Store::Has(const std::string& key) {
    Use(key);
    return std::filesystem::exists(folder_ / key);
}

std::optional<std::string> Store::Get(const std::string& key) {
    Use(key);
    return ReadFile(folder_ / key);
}

void Store::Put(const std::string& key, std::string_view bytes) {
    WriteFile(folder_ / key, bytes);
}

void Store::Sweep() {
    std::vector<std::filesystem::path> unused;
    for (const auto& entry : std::filesystem::directory_iterator(folder_)) {
        if (!used_.contains(entry.path().filename().string())) unused.push_back(entry.path());
    }
    for (const auto& path : unused) std::filesystem::remove(path);
}

}  // namespace duskvale::pack
