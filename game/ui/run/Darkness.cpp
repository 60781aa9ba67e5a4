#include "game/ui/run/Darkness.h"

#include <algorithm>
#include <array>

#include "engine/assets/Fields.h"
#include "game/board/BoardPicture.h"
#include "game/board/SceneBaseCard.h"
#include "game/data/ids/CardIds.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/tags/BaseTag.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {

using engine::Ease;
using engine::Vec2;

namespace {

// How far the light reaches on the screen, by the cells that the role sees. The last one sees everything.
constexpr std::array<Vec2, 5> darknessScale = {{{0.75f, 1}, {1.3f, 1.625f}, {2.3f, 2.875f}, {3.5f, 4.375f}, {20, 20}}};
constexpr int seesEverything = 4;

}  // namespace

void Darkness::Describe(engine::Fields& fields) {
    fields("darknessCircle", circle);
}

void Darkness::End() {
    hasDarknessBuff = false;
    object().SetActive(false);
}

int Darkness::CheckDarknessLayer() const {
    const RoleCard& me = *RoleCard::Me;
    const bool hasTorch = me.NowWeapon && me.NowWeapon->Id() == CardIds::HuoBa;
    const TagPtr light = me.GetTag(TagIds::FaGuang);
    return std::min((hasTorch ? 1 : 0) + (light ? light->GetVal() : 0), seesEverything);
}

void Darkness::Refresh() {
    if (!RoleCard::Me) return;
    constexpr int darkCreatures = 6;
    hasDarknessBuff =
        !Run().GetMonsters([](const BaseMonster& monster) { return monster.SubType() == darkCreatures; }).empty();
    object().SetActive(hasDarknessBuff);
    if (!hasDarknessBuff) return;
    FollowRole();
    const int layer = CheckDarknessLayer();
    Run().darknessLayer = layer;
    if (std::exchange(currentDarknessLayer, layer) == layer) return;
    Tweens().Scale(*circle, darknessScale[static_cast<std::size_t>(layer)], 1).SetEase(Ease::OutCubic);
}

void Darkness::FollowRole() {
    if (!hasDarknessBuff) return;
    const SceneBaseCard* role = BoardPicture::Of(Board().GetRoleCardView(RoleCard::Me));
    if (role) object().SetWorldPosition(role->WorldPos());
}

std::optional<int> Darkness::Sight() const {
    return hasDarknessBuff ? std::optional(currentDarknessLayer) : std::nullopt;
}

}  // namespace duskvale
