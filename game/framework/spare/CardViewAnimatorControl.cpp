#include "game/framework/spare/CardViewAnimatorControl.h"

#include "engine/anim/Animator.h"
#include "engine/scene/Object.h"

namespace duskvale {

void CardViewAnimatorControl::OnCreate() {
    auto* animator = object().Get<engine::Animator>();
    if (!animator) return;
    // "DisplayComplete" and "SetGlitterState" ask for nothing.
    animator->onEvent = [this](const std::string& operation, int) {
        if (operation == "ShakeCompleted") ShakeComplete();
        if (operation == "ArmorBrokenEnd") HideArmor();
    };
}

}  // namespace duskvale
