#include "tools/pack/Glyphs.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>

#include "engine/base/Json.h"
#include "tools/pack/Expression.h"
#include "tools/pack/Report.h"
#include "tools/pack/Stencil.h"
#include "tools/pack/Store.h"

namespace duskvale::pack {
namespace {

// Walks along the data of a path. Where a line begins relative to the one before, it writes the place itself.
class ContourReader {
  public:
    explicit ContourReader(std::string data) : data_(std::move(data)) {}

    std::vector<std::string> All() {
        while (Skip()) {
            const size_t before = at_;
            if (std::isalpha(static_cast<unsigned char>(data_[at_]))) command_ = data_[at_++];
            if (contours_.empty() && command_ != 'M' && command_ != 'm') throw StencilError("a path must begin with M");
            Step();
            if (at_ == before) throw StencilError("a path makes no sense at \"" + data_.substr(at_, 10) + "\"");
        }
        return std::move(contours_);
    }

  private:
    bool Skip() {
        at_ = std::min(data_.find_first_not_of(" ,\n", at_), data_.size());
        return at_ < data_.size();
    }
    double Number() {
        Skip();
        char* end = nullptr;
        const double value = std::strtod(data_.c_str() + at_, &end);
        at_ = static_cast<size_t>(end - data_.c_str());
        return value;
    }
    // The two flags of an arc may stand without a space before the next number.
    void Flag() {
        Skip();
        ++at_;
    }

    void Step() {
        const size_t start = at_;
        const char kind = static_cast<char>(std::toupper(static_cast<unsigned char>(command_)));
        const bool relative = kind != command_;
        if (kind == 'Z') {
            contours_.back() += 'z';
            x_ = startX_, y_ = startY_;
            return;
        }
        if (kind == 'A') {
            for (int i = 0; i < 3; ++i) Number();
            Flag();
            Flag();
        }
        for (int i = kind == 'C' ? 4 : kind == 'S' || kind == 'Q' ? 2 : 0; i > 0; --i) Number();
        if (kind != 'V') x_ = Number() + (relative ? x_ : 0);
        if (kind != 'H') y_ = Number() + (relative ? y_ : 0);
        if (kind == 'M') {
            startX_ = x_, startY_ = y_;
            contours_.push_back("M" + ToText(x_) + " " + ToText(y_));
            command_ = relative ? 'l' : 'L';  // what follows without a letter
        } else {
            // After "z" a line may go on without an "M".
            if (contours_.back().back() == 'z') contours_.push_back("M" + ToText(startX_) + " " + ToText(startY_));
            contours_.back() += command_ + data_.substr(start, at_ - start);
        }
    }

    std::string data_;
    size_t at_ = 0;
    char command_ = 'M';
    double x_ = 0, y_ = 0, startX_ = 0, startY_ = 0;
    std::vector<std::string> contours_;
};

}  // namespace

std::map<std::string, std::string, std::less<>> ReadGlyphs(const std::filesystem::path& file,
                                                           const std::filesystem::path& ownFolder, Report& report) {
    std::map<std::string, std::string, std::less<>> glyphs;
    if (std::filesystem::exists(ownFolder)) {
        for (const auto& entry : std::filesystem::directory_iterator(ownFolder))
            glyphs.emplace(entry.path().stem().string(), ReadFile(entry.path()).value_or(""));
    }
    const engine::Json set = SourceFile::Read(file, report).Parse(report);
    if (!set.contains("icons")) return glyphs;
    const std::string own = " fill=\"currentColor\"";
    for (const auto& [name, icon] : set["icons"].items()) {
        std::string body = icon.value("body", "");
        for (size_t at = body.find(own); at != std::string::npos; at = body.find(own, at)) body.erase(at, own.size());
        glyphs.emplace(name, std::move(body));
    }
    return glyphs;
}

std::vector<std::string> ContoursOf(std::string_view glyph) {
    const std::string_view mark = " d=\"";
    const size_t data = glyph.find(mark);
    if (data == std::string_view::npos) return {};
    const size_t from = data + mark.size();
    std::vector<std::string> contours =
        ContourReader(std::string(glyph.substr(from, glyph.find('"', from) - from))).All();
    for (std::string& contour : contours) contour = "<path d=\"" + contour + "\"/>";
    return contours;
}

}  // namespace duskvale::pack
