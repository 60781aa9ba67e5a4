/*
 * Writes a card's level into its badge: SetData reads the levels, and SetLv shows or hides them.
 */
#include "game/board/describe/LvText.h"

#include <string>

#include "engine/assets/Fields.h"
#include "game/rules/cards/NormalCard.h"

namespace duskvale {

void LvText::Describe(engine::Fields& fields) {
    fields("val", val);
}

void LvText::SetData(const BaseData& card) {
    const auto* normal = dynamic_cast<const NormalCard*>(&card);
    const int highest = normal ? normal->MaxLevel() : 0;
    // With a highest level of 1 there is nothing to tell apart, so 0 is passed and the badge
    // hides.
    SetLv(highest > 1 ? normal->GetNowLv() : 0, highest);
}

void LvText::SetLv(int level, int highest) {
    object().SetActive(level > 0);
    val->SetText(level >= highest ? "<color=#FFD070><size=18>满级</size></color>"
                                  : "<size=15>Lv</size>" + std::to_string(level));
}

}  // namespace duskvale
