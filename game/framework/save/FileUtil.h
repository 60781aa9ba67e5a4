#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace duskvale {

// Whole files. Every failure of the file system throws.
class FileUtil {
  public:
    // Replaces the whole file at once: after a crash at any moment it holds the old text or the new one. Creates the
    // folder, which ends with "/".
    static void SaveFile(const std::string& folder, const std::string& fileName, std::string_view text);
    // Nothing when the file does not exist.
    static std::optional<std::string> ReadFile(const std::string& path);
    // Both do nothing when there is nothing to delete.
    static void DelDirectory(const std::string& path);
    static void DelFile(const std::string& path);
};

}  // namespace duskvale
