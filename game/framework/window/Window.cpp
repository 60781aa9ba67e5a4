#include "game/framework/window/Window.h"

#include "game/framework/widget/MonoBind.h"
#include "game/framework/window/UIM.h"

namespace duskvale {

void Window::Bind() {
    MonoBind bind(object(), MonoBind::Hidden::Too);
    bind("mask", mask)("title", title)("content", content)("window", window);
    Parts(bind);
}

void Window::OnDestroy() {
    UIM::WindowDestroyed(*this);
}

}  // namespace duskvale
