#include "game/board/BoardComponents.h"

#include "engine/assets/Components.h"
#include "game/board/Handle.h"
#include "game/board/describe/SkillRemark.h"
#include "game/board/effects/EnvironmentEffect4.h"

namespace duskvale {

void AddBoardComponents() {
    using engine::Components;
    Components::Add<EnvironmentEffect4>("EnvironmentEffect4");
    Components::Add<Handle>("Handle");
    Components::Add<SkillRemark>("SkillRemark");
}

}  // namespace duskvale
