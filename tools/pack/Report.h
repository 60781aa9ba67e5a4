#pragma once
#include <filesystem>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/JsonFwd.h"

namespace duskvale::pack {

// Collects what is wrong with the content, as "file:line: what", from any thread.
class Report {
  public:
    void Error(const std::filesystem::path& file, int line, const std::string& what);
    void Error(const std::string& placed);  // "file:line: what"
    bool failed() const { return !errors_.empty(); }
    std::vector<std::string> errors() const;  // sorted, each once

  private:
    mutable std::mutex mutex_;
    std::vector<std::string> errors_;
};

// A text file of the content, which can tell on which line something stands.
struct SourceFile {
    std::filesystem::path path;
    std::string text;

    static SourceFile Read(const std::filesystem::path& path, Report& report);
    // Null after a syntax error, which is reported.
    engine::Json Parse(Report& report) const;
    int LineAt(size_t offset) const;
    // The line of the member with this name, looked for from the line `from` on; else `from`.
    int LineOfMember(std::string_view name, int from = 1) const;
};

}  // namespace duskvale::pack
