#include "engine/draw/text/Markup.h"

#include <charconv>
#include <string>

#include "engine/base/Utf8.h"

namespace engine {
namespace {

struct NamedColor {
    std::string_view name;
    Color color;
};
constexpr NamedColor names[] = {
    {"white", {1, 1, 1, 1}},         {"black", {0, 0, 0, 1}},      {"red", {1, 0, 0, 1}},
    {"green", {0, 0.5f, 0, 1}},      {"lime", {0, 1, 0, 1}},       {"blue", {0, 0, 1, 1}},
    {"yellow", {1, 1, 0, 1}},        {"orange", {1, 0.65f, 0, 1}}, {"purple", {0.5f, 0, 0.5f, 1}},
    {"cyan", {0, 1, 1, 1}},          {"magenta", {1, 0, 1, 1}},    {"grey", {0.5f, 0.5f, 0.5f, 1}},
    {"gray", {0.5f, 0.5f, 0.5f, 1}},
};

std::optional<Color> ReadColor(std::string_view text) {
    for (const NamedColor& named : names)
        if (named.name == text) return named.color;
    if (text.empty() || text[0] != '#') return std::nullopt;
    text.remove_prefix(1);
    unsigned value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    const auto channel = [&](int shift, unsigned max) {
        return static_cast<float>((value >> shift) & max) / static_cast<float>(max);
    };
    switch (text.size()) {
        case 3:
            return Color{channel(8, 15), channel(4, 15), channel(0, 15), 1};
        case 6:
            return Color{channel(16, 255), channel(8, 255), channel(0, 255), 1};
        case 8:
            return Color{channel(24, 255), channel(16, 255), channel(8, 255), channel(0, 255)};
    }
    return std::nullopt;
}

struct Style {
    char kind;  // of the tag that began it: 'c', 's' or 'b'
    Letter letter;
};

// Takes a tag from the front of the text, or leaves everything as it is.
bool TakeTag(std::string_view& text, std::vector<Style>& styles) {
    const size_t end = text.find('>');
    if (end == std::string_view::npos) return false;
    std::string_view tag = text.substr(1, end - 1);
    const auto kind = [](std::string_view name) {
        return name == "color" ? 'c' : name == "size" ? 's' : name == "b" ? 'b' : '\0';
    };

    if (tag.starts_with('/')) {
        const char closed = kind(tag.substr(1));
        if (!closed) return false;
        // Tags may cross: what was opened inside the closed one goes on.
        for (size_t i = styles.size(); i-- > 1;) {
            if (styles[i].kind != closed) continue;
            const Letter before = styles[i - 1].letter;
            styles.erase(styles.begin() + static_cast<std::ptrdiff_t>(i));
            for (; i < styles.size(); ++i) {
                Letter& inner = styles[i].letter;
                if (styles[i].kind == closed) break;
                if (closed == 'c') inner.color = before.color;
                if (closed == 's') inner.size = before.size;
                if (closed == 'b') inner.bold = before.bold;
            }
            break;
        }
        text.remove_prefix(end + 1);
        return true;
    }

    const size_t equals = tag.find('=');
    std::string_view value = equals == std::string_view::npos ? "" : tag.substr(equals + 1);
    if (value.size() >= 2 && (value[0] == '"' || value[0] == '\'') && value.back() == value[0])
        value = value.substr(1, value.size() - 2);
    Style style{kind(tag.substr(0, equals)), styles.back().letter};
    if (style.kind == 'c') {
        style.letter.color = ReadColor(value);
        if (!style.letter.color) return false;
    } else if (style.kind == 's') {
        int size = 0;
        const auto [stop, error] = std::from_chars(value.data(), value.data() + value.size(), size);
        if (error != std::errc() || stop != value.data() + value.size() || size <= 0) return false;
        style.letter.size = static_cast<float>(size);
    } else if (style.kind == 'b' && equals == std::string_view::npos) {
        style.letter.bold = true;
    } else {
        return false;
    }
    styles.push_back(style);
    text.remove_prefix(end + 1);
    return true;
}

}  // namespace

void ReadMarkup(std::string_view text, float size, bool bold, std::vector<Letter>& letters) {
    letters.clear();
    std::vector<Style> styles{{'\0', {0, size, bold, std::nullopt}}};
    while (!text.empty()) {
        if (text[0] == '<' && TakeTag(text, styles)) continue;
        Letter letter = styles.back().letter;
        letter.code = TakeCodePoint(text);
        if (letter.code != '\r') letters.push_back(letter);
    }
}

}  // namespace engine
