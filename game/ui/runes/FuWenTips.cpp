/*
 * Writes a rune's properties as text, in two strings whose lines match for the windows, or line by
 * line in the bubble of the rune list.
 */
#include "game/ui/runes/FuWenTips.h"

#include "engine/assets/Fields.h"
#include "game/data/stores/FuWenData.h"

namespace duskvale {

PropertyLines::PropertyLines(const FuWenData& rune) {
    for (const auto& [property, amount] : rune.property) {
        // The break goes before each line but the first, so neither string ends in an empty line.
        const char* lineBreak = names.empty() ? "" : "\n";
        names += lineBreak + FuWenData::GetPropertyName(property);
        values += lineBreak + FuWenData::GetPropertyValue(property, amount);
    }
}

void FuWenTips::Describe(engine::Fields& fields) {
    fields("propertys", propertys)("arrow", arrow)("empty", empty);
}

void FuWenTips::Show(const FuWenData& rune, int column) {
    constexpr float firstX = -150, step = 100, top = 6;
    // Walks the text lines and the properties in step and hides the lines left over. The loop ends
    // with the lines, so the bubble needs one for every property.
    auto next = rune.property.begin();
    for (const auto& line : propertys->children()) {
        const bool isUsed = next != rune.property.end();
        line->SetActive(isUsed);
        if (!isUsed) continue;
        line->Get<engine::Text>()->SetText(FuWenData::GetPropertyName(next->first) + " <color=#1BD4CF>" +
                                           FuWenData::GetPropertyValue(next->first, next->second) + "</color>");
        ++next;
    }
    empty->SetActive(rune.property.empty());
    // Column 0 puts the arrow at -150 and column 3 at 150.
    arrow->SetAnchoredPosition({firstX + step * static_cast<float>(column), top});
    object().SetActive(true);
}

}  // namespace duskvale
