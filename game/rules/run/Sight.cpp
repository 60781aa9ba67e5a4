#include "game/rules/run/Sight.h"

#include <algorithm>

#include "game/data/ids/CardIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/tags/BaseTag.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {

std::optional<int> Sight::Of(const RoleCard& role) {
    constexpr int darkCreatures = 6;
    const auto isDark = [](const BaseMonster& monster) { return monster.SubType() == darkCreatures; };
    if (RunCards().GetMonsters(isDark).empty()) return {};
    const bool hasTorch = role.NowWeapon && role.NowWeapon->Id() == CardIds::HuoBa;
    const TagPtr light = role.GetTag(TagIds::FaGuang);
    return std::min((hasTorch ? 1 : 0) + (light ? light->GetVal() : 0), everything);
}

bool Sight::Reaches(const RoleCard& role, Cell cell) {
    const std::optional<int> sight = Of(role);
    return !sight || *sight >= everything || Distance(role.Pos(), cell) <= *sight;
}

bool Sight::AllowsCard(const RolePtr& role, const NormalCard& card) {
    const std::vector<CardPtr> targets = card.RealEffectCard()->Targets(role);
    return targets.empty() || std::any_of(targets.begin(), targets.end(),
                                          [&role](const CardPtr& target) { return Reaches(*role, target->Pos()); });
}

void Sight::Complain(const RolePtr& role) {
    Show().CardTalk(Board().GetRoleCardView(role), Of(*role) == 0 ? "太黑了，我什么都看不见" : "可见视野内没有目标");
}

}  // namespace duskvale
