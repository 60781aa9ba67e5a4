#include "tools/pack/Report.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <set>

#include "engine/base/Json.h"

namespace duskvale::pack {

void Report::Error(const std::filesystem::path& file, int line, const std::string& what) {
    Error(file.string() + ":" + std::to_string(line) + ": " + what);
}

void Report::Error(const std::string& placed) {
    std::lock_guard lock(mutex_);
    errors_.push_back(placed);
}

std::vector<std::string> Report::errors() const {
    std::lock_guard lock(mutex_);
    std::set<std::string> once(errors_.begin(), errors_.end());
    return {once.begin(), once.end()};
}

SourceFile SourceFile::Read(const std::filesystem::path& path, Report& report) {
    std::ifstream in(path, std::ios::binary);
    if (!in) report.Error(path, 1, "this file can't be read");
    return {path, std::string(std::istreambuf_iterator<char>(in), {})};
}

engine::Json SourceFile::Parse(Report& report) const {
    try {
        return engine::Json::parse(text, nullptr, true, true);
    } catch (const engine::Json::parse_error& error) {
        std::string what = error.what();
        const size_t detail = what.find("syntax error");
        report.Error(path, LineAt(error.byte), detail == std::string::npos ? what : what.substr(detail));
        return nullptr;
    }
}

int SourceFile::LineAt(size_t offset) const {
    return 1 + static_cast<int>(std::count(text.begin(), text.begin() + std::min(offset, text.size()), '\n'));
}

int SourceFile::LineOfMember(std::string_view name, int from) const {
    size_t start = 0;
    for (int line = 1; line < from && start != std::string::npos; ++line) start = text.find('\n', start) + 1;
    const std::string quoted = '"' + std::string(name) + '"';
    for (size_t at = text.find(quoted, start); at != std::string::npos; at = text.find(quoted, at + 1)) {
        const size_t next = text.find_first_not_of(" \t\r\n", at + quoted.size());
        if (next != std::string::npos && text[next] == ':') return LineAt(at);
    }
    return from;
}

}  // namespace duskvale::pack
