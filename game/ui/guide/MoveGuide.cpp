#include "game/ui/guide/MoveGuide.h"

#include "engine/assets/Fields.h"
#include "game/board/SceneCardManager.h"
#include "game/board/SceneMap.h"
#include "game/board/describe/CardDescribeWindow.h"
#include "game/framework/window/UIM.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/run/TurnFlow.h"
#include "game/ui/guide/GuideAnchors.h"

namespace duskvale {

void MoveGuide::Describe(engine::Fields& fields) {
    fields("jiantou", jiantou);
}

void MoveGuide::Open(MoveDir dir) {
    if (SceneMap::Cards()) SceneMap::Cards()->limitDir = dir;
    UIM::Open<MoveGuide>([dir](MoveGuide& window) {
        window.dir = dir;
        window.OnFrame(0);
    });
}

void MoveGuide::Close() {
    if (SceneMap::Cards()) SceneMap::Cards()->limitDir.reset();
    UIM::Close<MoveGuide>();
}

void MoveGuide::OnClosed() {
    if (SceneMap::Cards()) SceneMap::Cards()->limitDir.reset();
}

// It stays beside the role, and waits while the board is busy.
void MoveGuide::OnFrame(float) {
    if (!isOpen) return;
    constexpr int role = 0;
    const bool isShown = dir != MoveDir::None && TurnFlow::CanOperate() && !UIM::IsShow<CardDescribeWindow>();
    const GuideAnchor me = isShown ? GuideAnchors::Get(role) : GuideAnchor();
    jiantou->SetActive(static_cast<bool>(me));
    if (!me) return;
    constexpr float right = 0, up = 90, left = 180, down = -90;
    jiantou->SetRotation(dir == MoveDir::Up ? up : dir == MoveDir::Left ? left : dir == MoveDir::Down ? down : right);
    jiantou->SetWorldPosition(me.Place());
}

}  // namespace duskvale
