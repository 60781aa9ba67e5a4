#include "game/ui/guide/OperationGuide.h"

#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"

namespace duskvale {

OperationGuide* OperationGuide::Make(engine::Object& panel, engine::Vec2 place) {
    auto* made = RM::GetPrefab<OperationGuide>("operationGuide");
    if (!made) return nullptr;
    Extends::SetParentInSpriteGroup(made->object(), panel);
    made->object().SetLocalPosition(place);
    made->Stop();
    return made;
}

void OperationGuide::SetHandCardGuide(GuideAnimationName name) {
    if (shown == name) return;
    shown = name;
    static constexpr const char* states[] = {"showFocus", "slip"};
    object().SetActive(true);
    object().Get<engine::Animator>()->Play(states[name]);
}

void OperationGuide::Stop() {
    shown = -1;
    object().SetActive(false);
}

}  // namespace duskvale
