/*
 * Lays out a card's rules text and fits the box around it, so that RealSize can tell others how
 * much room it takes.
 */
#include "game/board/describe/SkillRemark.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "game/data/LangTools.h"
#include "game/rules/cards/BaseData.h"

namespace duskvale {

using engine::Vec2;

void SkillRemark::Describe(engine::Fields& fields) {
    fields("skillRemark", skillRemark)("skillRemarkBox", skillRemarkBox);
}

void SkillRemark::SetSkillRemark(const BaseData& card, bool isRemark) {
    std::string text = LangTools::GetLocalSkillRemark(card);
    if (isRemark) text = LangTools::GetLocalRemark(card) + (text.empty() ? "" : "\n") + text;
    object().SetActive(!text.empty());
    if (text.empty()) return;

    constexpr float widest = 560;
    constexpr Vec2 edge{52, 32};
    skillRemark->SetText(text);
    // Short text keeps its own width, while a preferred 700 is cut to 560. The height is measured
    // for that final width, and the box adds 52 by 32.
    const float width = std::min(skillRemark->PreferredWidth() + 2, widest);
    const Vec2 size{width, skillRemark->PreferredHeight(width)};
    skillRemark->object().SetSize(size);
    object().SetSize(size + edge);
    skillRemarkBox->SetEnabled(!card.IsRole());
}

Vec2 SkillRemark::RealSize() const {
    return object().activeSelf() ? object().size() * object().scale() : Vec2{};
}

}  // namespace duskvale
