#include "game/framework/window/CloseWith.h"

#include <utility>
#include <vector>

#include "engine/Engine.h"
#include "engine/draw/Graphic.h"
#include "engine/scene/Scene.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/window/UIM.h"

namespace duskvale {
namespace {

bool IsReachedAt(engine::Vec2 place, const UIButton& button) {
    const engine::Graphic* touched = engine::Input::Hit(engine::Engine::Get().scene(), place);
    return touched && touched->object().GetAbove<UIButton>() == &button;
}

}  // namespace

void CloseWith(UIButton& button, Window& window) {
    LeaveWith(button, window, [&window] { UIM::Close(window); });
}

void LeaveWith(UIButton& button, Window& window, std::function<void()> leave) {
    button.SetClick(std::move(leave));
    button.leadsBack = true;
    // A window that fills the screen has nothing beside it.
    if (!window.mask->touchTarget) return;
    Extends::AddClick(
        window.mask->object(), [&button] { button.Tap(); }, false);
}

bool GoBack() {
    engine::Engine& engine = engine::Engine::Get();
    std::vector<UIButton*> ways;
    const auto find = [&ways](engine::Object& each) {
        if (auto* button = each.Get<UIButton>(); button && button->leadsBack) ways.push_back(button);
    };
    engine.scene().root().Walk(find, false);
    // Of a backdrop only the edge is free.
    const engine::Vec2 edge = engine.canvas() / 2 - engine::Vec2{2, 2};
    for (UIButton* way : ways) {
        if (!IsReachedAt(way->object().worldPosition(), *way) && !IsReachedAt(edge, *way)) continue;
        way->Tap();
        return true;
    }
    return false;
}

}  // namespace duskvale
