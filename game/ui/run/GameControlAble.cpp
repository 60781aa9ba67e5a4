#include "game/ui/run/GameControlAble.h"

#include "game/ui/run/GameWindow.h"

namespace duskvale {

void GameControlAble::OnPointerDown(const engine::Pointer&) {
    if (enabled() && GameWindow::instance) GameWindow::instance->TouchBegin(object());
}

void GameControlAble::OnPointerUp(const engine::Pointer&) {
    if (GameWindow::instance) GameWindow::instance->TouchEnd();
}

}  // namespace duskvale
