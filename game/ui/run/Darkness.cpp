#include "game/ui/run/Darkness.h"

#include <array>

#include "engine/assets/Fields.h"
#include "game/board/BoardPicture.h"
#include "game/board/SceneBaseCard.h"
#include "game/data/TutorialCues.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/Sight.h"

namespace duskvale {

using engine::Ease;
using engine::Vec2;

namespace {

// How far the light reaches on the screen, by the cells that the role sees. The last one sees everything.
constexpr std::array<Vec2, Sight::everything + 1> darknessScale = {
    {{0.75f, 1}, {1.3f, 1.625f}, {2.3f, 2.875f}, {3.5f, 4.375f}, {20, 20}}};

}  // namespace

void Darkness::Describe(engine::Fields& fields) {
    fields("darknessCircle", circle);
}

void Darkness::End() {
    isDark = false;
    object().SetActive(false);
}

void Darkness::Refresh() {
    if (!RoleCard::Me) return;
    const std::optional<int> sight = Sight::Of(*RoleCard::Me);
    isDark = sight.has_value();
    // In a match there is no time for lessons.
    if (isDark && !BaseMapData::InMatch()) EM::Send(TutorialCues::DarknessFell);
    object().SetActive(isDark);
    if (!isDark) return;
    FollowRole();
    const int layer = *sight;
    Run().darknessLayer = layer;
    if (std::exchange(currentDarknessLayer, layer) == layer) return;
    Tweens().Scale(*circle, darknessScale[static_cast<std::size_t>(layer)], 1).SetEase(Ease::OutCubic);
}

void Darkness::FollowRole() {
    if (!isDark) return;
    const SceneBaseCard* role = BoardPicture::Of(Board().GetRoleCardView(RoleCard::Me));
    if (role) object().SetWorldPosition(role->WorldPos());
}

}  // namespace duskvale
