#include "tools/pack/Stencil.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "tools/pack/Expression.h"
#include "tools/pack/Report.h"
#include "tools/pack/Store.h"

namespace duskvale::pack {

struct Stencil::Node {
    enum class Kind { Text, Value, Set, If, Each, Use };
    Kind kind = Kind::Text;
    int line = 1;
    std::string text;  // the text itself, an expression, or the other stencil's name
    std::string name;  // the name that is set or counts
    std::vector<std::pair<std::string, std::string>> given;  // the values of a use
    std::vector<Node> inner, otherwise;
};

namespace {

using Node = Stencil::Node;

std::string Trim(std::string_view text) {
    const size_t from = text.find_first_not_of(" \t\r\n");
    if (from == std::string_view::npos) return {};
    return std::string(text.substr(from, text.find_last_not_of(" \t\r\n") - from + 1));
}

// The first word, which is cut off `rest`.
std::string TakeWord(std::string& rest) {
    const size_t end = std::min(rest.find_first_of(" \t\r\n"), rest.size());
    std::string word = rest.substr(0, end);
    rest = Trim(std::string_view(rest).substr(end));
    return word;
}

// "a=1 b='two words' c=f(1, 2)" cut at the spaces outside quotes and brackets.
std::vector<std::pair<std::string, std::string>> SplitGiven(const std::string& text) {
    std::vector<std::pair<std::string, std::string>> all;
    size_t start = 0;
    int depth = 0;
    bool quoted = false;
    for (size_t i = 0; i <= text.size(); ++i) {
        const char sign = i < text.size() ? text[i] : ' ';
        if (sign == '\'') quoted = !quoted;
        if (!quoted && sign == '(') ++depth;
        if (!quoted && sign == ')') --depth;
        if (quoted || depth > 0 || !std::isspace(static_cast<unsigned char>(sign))) continue;
        if (i > start) {
            const std::string pair = text.substr(start, i - start);
            const size_t equals = pair.find('=');
            if (equals == std::string::npos) throw StencilError("\"" + pair + "\" should be name=value");
            all.emplace_back(pair.substr(0, equals), pair.substr(equals + 1));
        }
        start = i + 1;
    }
    return all;
}

class Reader {
  public:
    Reader(const std::string& name, std::string_view text) : name_(name), text_(text) {}

    std::vector<Node> All() {
        std::string end;
        std::vector<Node> nodes = Until(end);
        if (!end.empty()) Fail("{{" + end + "}} without a beginning");
        return nodes;
    }

  private:
    [[noreturn]] void Fail(const std::string& what) const {
        throw StencilError(name_ + ":" + std::to_string(line_) + ": " + what);
    }

    // Reads up to {{end}}, {{else}} or the end of the text; `end` says which.
    std::vector<Node> Until(std::string& end) {
        std::vector<Node> nodes;
        for (;;) {
            const size_t open = text_.find("{{", at_);
            const std::string_view plain = text_.substr(at_, open == std::string_view::npos ? open : open - at_);
            if (!plain.empty()) {
                Node& node = nodes.emplace_back();
                node.line = line_;
                node.text = plain;
                line_ += static_cast<int>(std::count(plain.begin(), plain.end(), '\n'));
            }
            if (open == std::string_view::npos) {
                end.clear();
                at_ = text_.size();
                return nodes;
            }
            const size_t close = text_.find("}}", open);
            if (close == std::string_view::npos) Fail("\"{{\" without \"}}\"");
            at_ = close + 2;
            std::string rest = Trim(text_.substr(open + 2, close - open - 2));
            if (rest == "end" || rest == "else") {
                end = rest;
                return nodes;
            }
            nodes.push_back(Command(rest));
        }
    }

    Node Command(const std::string& whole) {
        Node node;
        node.line = line_;
        std::string rest = whole;
        const std::string word = TakeWord(rest);
        if (word == "set") {
            node.kind = Node::Kind::Set;
            node.name = TakeWord(rest);
            node.text = rest;
        } else if (word == "use") {
            node.kind = Node::Kind::Use;
            node.text = TakeWord(rest);
            node.given = SplitGiven(rest);
        } else if (word == "if" || word == "each") {
            node.kind = word == "if" ? Node::Kind::If : Node::Kind::Each;
            if (word == "each") node.name = TakeWord(rest);
            node.text = rest;
            std::string end;
            node.inner = Until(end);
            if (end == "else") node.otherwise = Until(end);
            line_ = end == "end" ? line_ : node.line;
            if (end != "end") Fail("{{" + whole + "}} without {{end}}");
        } else {
            node.kind = Node::Kind::Value;
            node.text = whole;
        }
        return node;
    }

    const std::string& name_;
    std::string_view text_;
    size_t at_ = 0;
    int line_ = 1;
};

struct Filling {
    const StencilBook& book;
    std::string out;
    int uses = 0;

    void Fill(const Stencil& stencil, Values values, int depth) {
        if (depth > 16) throw StencilError(stencil.name() + ":1: the stencils use each other without end");
        values["id"] = static_cast<double>(++uses);
        Fill(stencil, stencil.nodes(), values, depth);
    }

    void Fill(const Stencil& stencil, const std::vector<Node>& nodes, Values& values, int depth) {
        for (const Node& node : nodes) {
            if (node.kind == Node::Kind::Text) {
                out += node.text;
                continue;
            }
            if (node.kind == Node::Kind::Use) {
                Values inner = values;
                const Stencil* used = nullptr;
                AtLine(stencil, node, [&] {
                    for (const auto& [name, text] : node.given) inner[name] = Evaluate(text, values, book);
                    used = &book.Find(node.text);
                });
                Fill(*used, std::move(inner), depth + 1);
                continue;
            }
            Value value;
            AtLine(stencil, node, [&] { value = Evaluate(node.text, values, book); });
            switch (node.kind) {
                case Node::Kind::Value:
                    out += ToText(value);
                    break;
                case Node::Kind::Set:
                    values[node.name] = value;
                    break;
                case Node::Kind::If:
                    Fill(stencil, IsTrue(value) ? node.inner : node.otherwise, values, depth);
                    break;
                default:
                    for (int i = 0, count = static_cast<int>(ToNumber(value)); i < count; ++i) {
                        values[node.name] = static_cast<double>(i);
                        Fill(stencil, node.inner, values, depth);
                    }
            }
        }
    }

    template <class Work>
    static void AtLine(const Stencil& stencil, const Node& node, Work work) {
        try {
            work();
        } catch (const std::exception& error) {
            throw StencilError(stencil.name() + ":" + std::to_string(node.line) + ": " + error.what());
        }
    }
};

// The drawing's own errors would name a line of the filled text, which nobody sees.
void CheckQuotes(const std::string& name, std::string_view text) {
    int line = 1, opened = 0;
    for (size_t at = 0; at < text.size(); ++at) {
        if (text.substr(at, 2) == "{{") {
            const size_t end = std::min(text.find("}}", at), text.size());
            line += static_cast<int>(std::count(text.begin() + at, text.begin() + end, '\n'));
            at = end + 1;
            continue;
        }
        if (text[at] == '\n') ++line;
        if (text[at] == '"') opened = opened ? 0 : line;
        if (text[at] == '<' && opened) break;
    }
    if (opened) throw StencilError(name + ":" + std::to_string(opened) + ": a \" is missing");
}

}  // namespace

Stencil::Stencil(std::string name, std::string_view text) : name_(std::move(name)), nodes_(Reader(name_, text).All()) {
    CheckQuotes(name_, text);
    // Outside of the gaps stands SVG; its words do no harm.
    std::string word;
    for (const char sign : std::string(text) + " ") {
        if (std::isalnum(static_cast<unsigned char>(sign)) || sign == '_') {
            word += sign;
        } else if (!word.empty()) {
            words_.insert(std::exchange(word, {}));
        }
    }
}
Stencil::~Stencil() = default;

void StencilBook::Add(const std::string& name, std::string_view text) {
    stencils_[name] = std::make_unique<Stencil>(name, text);
}

void StencilBook::LoadFolder(const std::filesystem::path& folder, Report& report) {
    folder_ = folder;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() != ".svg") continue;
        try {
            Add(entry.path().stem().string(), ReadFile(entry.path()).value_or(""));
        } catch (const StencilError& error) {
            if (!Tell(error.what(), report)) report.Error(entry.path(), 1, error.what());
        }
    }
}

bool StencilBook::Tell(const std::string& error, Report& report) const {
    const std::size_t name = error.find(':'), line = error.find(": ");
    if (line == std::string::npos || name == line) return false;
    const std::filesystem::path file = folder_ / (error.substr(0, name) + ".svg");
    if (!std::filesystem::exists(file)) return false;
    report.Error(file, std::atoi(error.c_str() + name + 1), error.substr(line + 2));
    return true;
}

std::string StencilBook::Fill(const std::string& name, const Values& values) const {
    Filling filling{*this, {}, 0};
    filling.Fill(Find(name), values, 0);
    return std::move(filling.out);
}

bool StencilBook::Reads(const std::string& stencil, const std::string& value) const {
    std::set<std::string> seen;
    const std::function<bool(const std::string&)> reads = [&](const std::string& name) {
        const auto found = stencils_.find(name);
        if (found == stencils_.end() || !seen.insert(name).second) return false;
        const std::set<std::string>& words = found->second->words();
        return words.contains(value) || std::any_of(words.begin(), words.end(), reads);
    };
    return reads(stencil);
}

const Stencil& StencilBook::Find(std::string_view name) const {
    const auto found = stencils_.find(name);
    if (found == stencils_.end()) throw StencilError("no stencil is called \"" + std::string(name) + "\"");
    return *found->second;
}

const std::string& StencilBook::Glyph(std::string_view name) const {
    const auto found = glyphs_.find(name);
    if (found == glyphs_.end()) throw StencilError("no glyph is called \"" + std::string(name) + "\"");
    return found->second;
}

}  // namespace duskvale::pack
