#pragma once
#include <array>
#include <string>

#include "game/data/ColorText.h"

namespace duskvale {

struct Language {
    const char* name;
    // The code, which also names the text asset.
    const char* str;

    static const Language ZH_CN;
    static const Language EN_US;
};

inline constexpr Language Language::ZH_CN{"简体中文", "zh_cn"};
inline constexpr Language Language::EN_US{"English", "en_us"};

// The texts of the current language.
class LangTools {
  public:
    static const std::array<const Language*, 2> AllLanguages;

    // Codes are compared without case; an unknown one selects Chinese.
    static void SetLanguage(const std::string& code);
    static void SetLanguage(const Language& language);
    // A key without text shows itself.
    static std::string GetLocalString(const std::string& key);

    // The description of a card or tag, and of a card's skill, as rich text.
    template <class CardOrTag>
    static std::string GetLocalRemark(const CardOrTag& of) {
        return TransformRemark(of.GetRemark_ZH_CN(), RemarkTextColor::Text, false);
    }
    template <class Card>
    static std::string GetLocalSkillRemark(const Card& card) {
        return TransformRemark(card.GetSkillRemark_ZH_CN(), RemarkTextColor::Text, false);
    }
    // In book mode numbers show as "*".
    static std::string TransformRemark(const ColorTexts& pieces, const RemarkTextColor& defaultColor, bool bookMode);
};

}  // namespace duskvale
