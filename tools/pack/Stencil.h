#pragma once
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace duskvale::pack {

class Report;

// A number or a text: what a stencil's names stand for.
using Value = std::variant<double, std::string>;
using Values = std::map<std::string, Value, std::less<>>;

struct StencilError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// An SVG drawing with gaps that a sprite's recipe fills, so that one drawing serves hundreds of sprites:
//   {{w - 8}}                      a value: numbers, 'texts', names, + - * / %, comparisons, a ? b : c, calls
//   {{set name value}}             names a value for the rest of the drawing
//   {{if value}} {{else}} {{end}}
//   {{each i 12}} {{end}}          repeats with i = 0 to 11
//   {{use figure figureSize=80}}   another stencil, with this value besides the present ones
// Every use of a stencil has a number of its own, {{id}}, for the names of its gradients and filters.
class Stencil {
  public:
    struct Node;
    Stencil(std::string name, std::string_view text);
    ~Stencil();
    const std::string& name() const { return name_; }
    const std::vector<Node>& nodes() const { return nodes_; }
    const std::set<std::string>& words() const { return words_; }  // every name in its text

  private:
    std::string name_;
    std::vector<Node> nodes_;
    std::set<std::string> words_;
};

// All stencils of a folder and the glyphs that they may draw. Filling may happen on many threads at once.
class StencilBook {
  public:
    void Add(const std::string& name, std::string_view text);
    void LoadFolder(const std::filesystem::path& folder, Report& report);
    // Reports a StencilError at its own file and line. False when it is none of a stencil.
    bool Tell(const std::string& error, Report& report) const;
    void SetGlyphs(std::map<std::string, std::string, std::less<>> glyphs) { glyphs_ = std::move(glyphs); }

    // The SVG elements of a filled stencil. Throws StencilError with "stencil:line: what".
    std::string Fill(const std::string& name, const Values& values) const;

    // Whether the stencil, or one that it uses, has a place for this value.
    bool Reads(const std::string& stencil, const std::string& value) const;

    const Stencil& Find(std::string_view name) const;
    const std::string& Glyph(std::string_view name) const;

  private:
    std::filesystem::path folder_;
    std::map<std::string, std::unique_ptr<Stencil>, std::less<>> stencils_;
    std::map<std::string, std::string, std::less<>> glyphs_;
};

}  // namespace duskvale::pack
