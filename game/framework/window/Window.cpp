#include "game/framework/window/Window.h"

#include "engine/assets/Fields.h"
#include "game/framework/time/FM.h"
#include "game/framework/window/UIM.h"

namespace duskvale {

void Window::Bind() {
    engine::Fields fields(object());
    fields("mask", mask)("title", title)("content", content)("window", window);
    Describe(fields);
}

void Window::RefreshSoon() {
    if (std::exchange(isRefreshDue, true)) return;
    FM::Nextframe({this, [this] {
                       isRefreshDue = false;
                       if (isOpen) OnRefresh();
                   }});
}

void Window::OnDestroy() {
    UIM::WindowDestroyed(*this);
}

}  // namespace duskvale
