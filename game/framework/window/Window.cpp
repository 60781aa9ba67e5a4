#include "game/framework/window/Window.h"

#include "engine/assets/Fields.h"
#include "game/framework/window/UIM.h"

namespace duskvale {

void Window::Bind() {
    engine::Fields fields(object());
    fields("mask", mask)("title", title)("content", content)("window", window);
    Describe(fields);
}

void Window::OnDestroy() {
    UIM::WindowDestroyed(*this);
}

}  // namespace duskvale
