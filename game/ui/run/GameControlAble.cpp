#include "game/ui/run/GameControlAble.h"

#include "game/framework/window/UIM.h"
#include "game/ui/run/GameWindow.h"

namespace duskvale {

void GameControlAble::OnPointerDown(const engine::Pointer&) {
    if (auto* run = UIM::Get<GameWindow>(); run && enabled()) run->TouchBegin(object());
}

void GameControlAble::OnPointerUp(const engine::Pointer&) {
    if (auto* run = UIM::Get<GameWindow>()) run->TouchEnd();
}

}  // namespace duskvale
