#include "tools/pack/Expression.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <iterator>
#include <sstream>

#include "tools/pack/Glyphs.h"

namespace duskvale::pack {
namespace {

// A steady number from 0 to 1 for every pair of whole numbers.
double Noise(int64_t x, int64_t seed) {
    uint64_t bits = static_cast<uint64_t>(x) * 0x9e3779b97f4a7c15u + static_cast<uint64_t>(seed) * 0xbf58476d1ce4e5b9u;
    bits = (bits ^ (bits >> 30)) * 0xbf58476d1ce4e5b9u;
    bits = (bits ^ (bits >> 27)) * 0x94d049bb133111ebu;
    return static_cast<double>((bits ^ (bits >> 31)) >> 11) / 9007199254740992.0;
}

// A rolling line from 0 to 1: hills at four sizes.
double Hill(double x, int64_t seed) {
    double sum = 0, weight = 0.57, all = 0;
    for (int octave = 0; octave < 4; ++octave) {
        const double whole = std::floor(x), part = x - whole, ease = part * part * (3 - 2 * part);
        const auto cell = static_cast<int64_t>(whole);
        sum += weight * (Noise(cell, seed + octave) * (1 - ease) + Noise(cell + 1, seed + octave) * ease);
        all += weight;
        weight *= 0.5;
        x *= 2.1;
    }
    return sum / all;
}

int Channel(const std::string& color, int index) {
    if (color.size() != 7 || color[0] != '#') throw StencilError("\"" + color + "\" is no colour such as #ffcc00");
    return static_cast<int>(std::strtol(color.substr(1 + 2 * static_cast<size_t>(index), 2).c_str(), nullptr, 16));
}

std::string Mix(const std::string& from, const std::string& to, double part) {
    std::string mixed = "#";
    for (int i = 0; i < 3; ++i) {
        const double value = Channel(from, i) + (Channel(to, i) - Channel(from, i)) * part;
        char text[8];
        std::snprintf(text, sizeof text, "%02x", static_cast<int>(std::clamp(value, 0.0, 255.0) + 0.5));
        mixed += text;
    }
    return mixed;
}

std::vector<std::string> Words(const std::string& text) {
    std::istringstream in(text);
    return {std::istream_iterator<std::string>(in), {}};
}

class Parser {
  public:
    Parser(std::string_view text, const Values& values, const StencilBook& book)
        : text_(text), values_(values), book_(book) {}

    Value All() {
        Value value = Choice();
        Skip();
        if (at_ < text_.size()) Fail("unexpected \"" + std::string(text_.substr(at_)) + "\"");
        return value;
    }

  private:
    [[noreturn]] void Fail(const std::string& what) const {
        throw StencilError(what + " in {{" + std::string(text_) + "}}");
    }
    void Skip() {
        while (at_ < text_.size() && std::isspace(static_cast<unsigned char>(text_[at_]))) ++at_;
    }
    bool Take(std::string_view sign) {
        Skip();
        if (text_.substr(at_, sign.size()) != sign) return false;
        at_ += sign.size();
        return true;
    }
    void Need(std::string_view sign) {
        if (!Take(sign)) Fail("missing \"" + std::string(sign) + "\"");
    }

    Value Choice() {
        Value value = Comparison();
        if (!Take("?")) return value;
        Value yes = Choice();
        Need(":");
        Value no = Choice();
        return IsTrue(value) ? yes : no;
    }
    Value Comparison() {
        Value left = Sum();
        if (Take("==")) return ToText(left) == ToText(Sum()) ? 1.0 : 0.0;
        if (Take("!=")) return ToText(left) != ToText(Sum()) ? 1.0 : 0.0;
        if (Take("<")) return ToNumber(left) < ToNumber(Sum()) ? 1.0 : 0.0;
        if (Take(">")) return ToNumber(left) > ToNumber(Sum()) ? 1.0 : 0.0;
        return left;
    }
    Value Sum() {
        Value value = Product();
        for (;;) {
            if (Take("+"))
                value = ToNumber(value) + ToNumber(Product());
            else if (Take("-"))
                value = ToNumber(value) - ToNumber(Product());
            else
                return value;
        }
    }
    Value Product() {
        Value value = Atom();
        for (;;) {
            if (Take("*"))
                value = ToNumber(value) * ToNumber(Atom());
            else if (Take("/"))
                value = ToNumber(value) / ToNumber(Atom());
            else if (Take("%"))
                value = std::fmod(ToNumber(value), ToNumber(Atom()));
            else
                return value;
        }
    }
    Value Atom() {
        if (Take("-")) return -ToNumber(Atom());
        if (Take("(")) {
            Value value = Choice();
            Need(")");
            return value;
        }
        if (Take("'")) {
            const size_t end = text_.find('\'', at_);
            if (end == std::string_view::npos) Fail("missing \"'\"");
            std::string value(text_.substr(at_, end - at_));
            at_ = end + 1;
            return value;
        }
        Skip();
        const size_t start = at_;
        if (at_ < text_.size() && (std::isdigit(static_cast<unsigned char>(text_[at_])) || text_[at_] == '.')) {
            while (at_ < text_.size() && (std::isdigit(static_cast<unsigned char>(text_[at_])) || text_[at_] == '.'))
                ++at_;
            return std::strtod(std::string(text_.substr(start, at_ - start)).c_str(), nullptr);
        }
        while (at_ < text_.size() && (std::isalnum(static_cast<unsigned char>(text_[at_])) || text_[at_] == '_')) ++at_;
        if (at_ == start) Fail("missing value");
        const std::string name(text_.substr(start, at_ - start));
        if (Take("(")) return Call(name);
        const auto found = values_.find(name);
        if (found == values_.end()) Fail("nothing is called \"" + name + "\"");
        return found->second;
    }
    Value Call(const std::string& name) {
        std::vector<Value> given;
        while (!Take(")")) {
            if (!given.empty()) Need(",");
            given.push_back(Choice());
        }
        const auto value = [&](size_t i) -> const Value& {
            if (i >= given.size()) Fail(name + "() needs more values");
            return given[i];
        };
        const auto number = [&](size_t i) { return ToNumber(value(i)); };
        const auto text = [&](size_t i) { return ToText(value(i)); };
        if (name == "sin") return std::sin(number(0));
        if (name == "cos") return std::cos(number(0));
        if (name == "sqrt") return std::sqrt(number(0));
        if (name == "abs") return std::abs(number(0));
        if (name == "floor") return std::floor(number(0));
        if (name == "min") return std::min(number(0), number(1));
        if (name == "max") return std::max(number(0), number(1));
        if (name == "rand") return Noise(std::llround(number(0)), std::llround(number(1)));
        if (name == "hill") return Hill(number(0), std::llround(number(1)));
        if (name == "mix") return Mix(text(0), text(1), number(2));
        if (name == "glyph") return book_.Glyph(text(0));
        if (name == "solid") return Solid(text(0));
        if (name == "contours") return Contours(text(0), text(1));
        if (name == "words") return static_cast<double>(Words(text(0)).size());
        if (name == "word") return Word(text(0), number(1));
        // The given value, or the second one when the recipe doesn't name the first.
        if (name == "or") {
            const auto found = values_.find(text(0));
            return found != values_.end() ? found->second : value(1);
        }
        Fail("no function is called \"" + name + "\"");
    }

    // A glyph without its holes.
    std::string Solid(const std::string& glyph) const {
        std::string all;
        for (const std::string& contour : ContoursOf(book_.Glyph(glyph))) all += contour;
        return all;
    }
    // Some of its closed lines, by number: '4,5'.
    std::string Contours(const std::string& glyph, const std::string& numbers) const {
        const std::vector<std::string> all = ContoursOf(book_.Glyph(glyph));
        std::string some, number;
        for (std::istringstream in(numbers); std::getline(in, number, ',');) {
            const size_t index = std::strtoul(number.c_str(), nullptr, 10);
            if (index >= all.size())
                Fail("the glyph \"" + glyph + "\" has no line " + number + ", only 0 to " +
                     std::to_string(all.size() - 1));
            some += all[index];
        }
        return some;
    }
    // A word that is a number counts as one.
    Value Word(const std::string& text, double number) const {
        const std::vector<std::string> all = Words(text);
        if (number < 0 || number >= static_cast<double>(all.size())) Fail("\"" + text + "\" has too few words");
        const std::string& word = all[static_cast<size_t>(number)];
        char* end = nullptr;
        const double value = std::strtod(word.c_str(), &end);
        return *end == '\0' ? Value(value) : Value(word);
    }

    std::string_view text_;
    const Values& values_;
    const StencilBook& book_;
    size_t at_ = 0;
};

}  // namespace

Value Evaluate(std::string_view expression, const Values& values, const StencilBook& book) {
    return Parser(expression, values, book).All();
}

std::string ToText(const Value& value) {
    if (const auto* text = std::get_if<std::string>(&value)) return *text;
    char buffer[32];
    std::snprintf(buffer, sizeof buffer, "%.3f", std::get<double>(value));
    std::string text = buffer;
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.') text.pop_back();
    return text == "-0" ? "0" : text;
}

double ToNumber(const Value& value) {
    if (const auto* number = std::get_if<double>(&value)) return *number;
    throw StencilError("\"" + std::get<std::string>(value) + "\" is no number");
}

bool IsTrue(const Value& value) {
    if (const auto* number = std::get_if<double>(&value)) return *number != 0;
    return !std::get<std::string>(value).empty();
}

}  // namespace duskvale::pack
