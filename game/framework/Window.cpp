#include "game/framework/Window.h"

#include "game/framework/MonoBind.h"
#include "game/framework/UIM.h"

namespace duskvale {

void Window::OnLoaded() {
    MonoBind bind(object(), MonoBind::Hidden::Too);
    bind("mask", mask)("title", title)("content", content)("window", window);
    Parts(bind);
}

void Window::OnDestroy() {
    UIM::WindowDestroyed(*this);
}

}  // namespace duskvale
