#include "game/board/BoardComponents.h"

#include "engine/assets/Components.h"
#include "game/board/Handle.h"
#include "game/board/describe/LvText.h"
#include "game/board/describe/SkillRemark.h"
#include "game/board/effects/EnvironmentEffect4.h"
#include "game/board/effects/ObjLayerUtils.h"

namespace duskvale {

void AddBoardComponents() {
    using engine::Components;
    Components::Add<EnvironmentEffect4>("EnvironmentEffect4");
    Components::Add<Handle>("Handle");
    Components::Add<LvText>("LvText");
    Components::Add<ObjLayerUtils>("ObjLayerUtils");
    Components::Add<SkillRemark>("SkillRemark");
}

}  // namespace duskvale
