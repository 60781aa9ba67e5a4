#pragma once
#include <filesystem>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <string_view>

namespace duskvale::pack {

// A short text that differs when any of the parts does.
std::string Fingerprint(std::initializer_list<std::string_view> parts);

// Whole-file write that a stopped run can't leave half done.
void WriteFile(const std::filesystem::path& path, std::string_view bytes);
std::optional<std::string> ReadFile(const std::filesystem::path& path);

// Results of earlier runs by the fingerprint of their recipe, so that only changed recipes are made anew.
class Store {
  public:
    explicit Store(std::filesystem::path folder);
    bool Has(const std::string& key);
    std::optional<std::string> Get(const std::string& key);
    void Put(const std::string& key, std::string_view bytes);
    // Deletes the results that nobody asked for in this run.
    void Sweep();

  private:
    void Use(const std::string& key);

    std::filesystem::path folder_;
    std::mutex mutex_;
    std::set<std::string> used_;
};

}  // namespace duskvale::pack
