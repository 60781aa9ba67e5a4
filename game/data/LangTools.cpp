#include "game/data/LangTools.h"

#include <algorithm>
#include <unordered_map>

#include "game/framework/assets/RM.h"
#include "game/framework/text/LocalText.h"

namespace duskvale {
namespace {

bool SameCode(const std::string& a, const std::string& b) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 'a' - 'A') : c; };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}

}  // namespace

const std::array<const Language*, 2> LangTools::AllLanguages = {&Language::ZH_CN, &Language::EN_US};

void LangTools::SetLanguage(const std::string& code) {
    for (const Language* language : AllLanguages) {
        if (SameCode(code, language->str)) return SetLanguage(*language);
    }
    SetLanguage(Language::ZH_CN);
}

void LangTools::SetLanguage(const Language& language) {
    std::unordered_map<std::string, std::string> _nowCfg;
    const std::string* text = RM::GetText(language.str);
    if (!text) return LocalText::Use({});
    for (std::size_t begin = 0; begin < text->size();) {
        const std::size_t end = std::min(text->find('\n', begin), text->size());
        const std::string line = text->substr(begin, end - begin);
        begin = end + 1;
        if (line.empty()) continue;
        // Only the first colon parts key and text; a line without one is its own text.
        const std::size_t colon = line.find(':');
        _nowCfg[line.substr(0, colon)] = colon == std::string::npos ? line : line.substr(colon + 1);
    }
    LocalText::Use(std::move(_nowCfg));
}

std::string LangTools::GetLocalString(const std::string& key) {
    return LocalText::Get(key);
}

std::string LangTools::TransformRemark(const ColorTexts& pieces, const RemarkTextColor& defaultColor, bool bookMode) {
    constexpr const char* space = "\u00A0";
    std::string text;
    for (const ColorText& piece : pieces) {
        const std::string value = bookMode && piece.IsNum ? "*" : piece.Val;
        const RemarkTextColor& color = piece.Color ? *piece.Color : defaultColor;
        if (color.isText) {
            text += value;
        } else {
            text += std::string("<color=") + color.str + ">" + space + value + space + "</color>";
        }
    }
    return text;
}

}  // namespace duskvale
