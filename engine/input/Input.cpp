#include "engine/input/Input.h"

#include <utility>

#include "engine/base/Log.h"
#include "engine/draw/Graphic.h"
#include "engine/draw/Mask.h"
#include "engine/scene/Scene.h"

namespace engine {
namespace {

constexpr float dragStart = 10;  // canvas units

struct HitSearch {
    Vec2 point;
    Graphic* found = nullptr;
    int foundOrder = 0;

    void Visit(const Object& object, int order, int shift) {
        if (!object.activeSelf() || !object.touchable) return;
        order = object.order().value_or(order);
        shift += object.orderShift;
        for (const auto& component : object.components()) {
            if (!component->enabled()) continue;
            if (auto* graphic = dynamic_cast<Graphic*>(component.get())) {
                // Later in the tree lies in front among equals.
                if (graphic->touchTarget && (!found || order + shift >= foundOrder) && graphic->ContainsWorld(point)) {
                    found = graphic;
                    foundOrder = order + shift;
                }
            } else if (auto* mask = dynamic_cast<Mask*>(component.get())) {
                if (!mask->ContainsWorld(point)) return;
            }
        }
        for (const auto& child : object.children()) Visit(*child, order, shift);
    }
};

TouchTarget* Target(const Ref<Component>& component) {
    return dynamic_cast<TouchTarget*>(component.Get());
}

// The nearest target at or above the component that `accept` takes.
template <class F>
Ref<Component> NearestTarget(const Component* from, F&& accept) {
    for (const Object* at = from ? &from->object() : nullptr; at; at = at->parent())
        for (const auto& component : at->components())
            if (auto* target = dynamic_cast<TouchTarget*>(component.get()); target && component->enabled())
                if (accept(*target)) return component.get();
    return {};
}

Ref<Component> NearestTarget(const Component* from) {
    return NearestTarget(from, [](TouchTarget&) { return true; });
}

}  // namespace

Graphic* Input::Hit(Scene& scene, Vec2 world) {
    HitSearch search{world};
    search.Visit(scene.root(), 0, 0);
    return search.found;
}

void Input::Post(Event event) {
    events_.push_back(std::move(event));
}

void Input::Frame(Scene& scene, Vec2 canvas, Vec2 screenSize) {
    wentDown_ = wentUp_ = false;
    const Vec2 before = pointer_.screen;
    size_t taken = 0;
    for (; taken < events_.size(); ++taken) {
        const Event event = events_[taken];  // a copy: handlers may post
        const bool button = event.kind == Kind::Down || event.kind == Kind::Up;
        if (button && (wentDown_ || wentUp_)) break;
        if (button || event.kind == Kind::Move || event.kind == Kind::Wheel) {
            pointer_.screen = event.screen;
            pointer_.world = {(event.screen.x / screenSize.x - 0.5f) * canvas.x,
                              (event.screen.y / screenSize.y - 0.5f) * canvas.y};
        }
        Log::Guard([&] { Handle(scene, event); });
    }
    events_.erase(events_.begin(), events_.begin() + static_cast<std::ptrdiff_t>(taken));
    if (held_ && !wentDown_ && pointer_.screen != before) Log::Guard([&] { Drag(); });
}

void Input::Handle(Scene& scene, const Event& event) {
    auto* keys = dynamic_cast<KeyTarget*>(keyboardFocus.Get());
    switch (event.kind) {
        case Kind::Down:
            if (!held_) Down(scene);
            break;
        case Kind::Up:
            if (held_) Up(scene);
            break;
        case Kind::Move:
            break;
        case Kind::Wheel:
            Wheel(scene, event.wheel);
            break;
        case Kind::Text:
            if (keys) keys->OnText(event.text);
            break;
        case Kind::Composing:
            if (keys) keys->OnComposing(event.text);
            break;
        case Kind::Key:
            if (keys) keys->OnKey(event.text);
            break;
    }
}

void Input::Down(Scene& scene) {
    held_ = wentDown_ = true;
    downAt_ = pointer_.world;
    Graphic* hit = Hit(scene, pointer_.world);
    touched_ = hit;
    pressed_ = NearestTarget(hit);
    if (keyboardFocus != pressed_) keyboardFocus = nullptr;
    NearestTarget(hit, [this](TouchTarget& target) {
        target.OnPressInside(pointer_);
        return false;
    });
    if (TouchTarget* target = Target(pressed_)) target->OnPointerDown(pointer_);
}

void Input::Drag() {
    const Vec2 way = pointer_.world - downAt_;
    if (!dragged_ && touched_ && way.Length() >= dragStart) {
        dragged_ = NearestTarget(touched_.Get(), [&](TouchTarget& target) { return target.TakesDrag(way); });
        if (dragged_ && dragged_ != pressed_) {
            const Ref<Component> released = std::exchange(pressed_, nullptr);
            if (TouchTarget* target = Target(released)) target->OnPointerUp(pointer_);
        }
    }
    if (TouchTarget* target = Target(dragged_)) target->OnPointerDrag(pointer_);
}

void Input::Up(Scene& scene) {
    if (pointer_.world != downAt_) Drag();  // the last stretch, when it came with the release
    held_ = false;
    wentUp_ = true;
    const Ref<Component> pressed = std::exchange(pressed_, nullptr);
    const Ref<Component> dragged = std::exchange(dragged_, nullptr);
    if (TouchTarget* target = Target(dragged)) target->OnDragEnd(pointer_);
    const bool clicked = !dragged && pressed && NearestTarget(Hit(scene, pointer_.world)) == pressed;
    if (TouchTarget* target = Target(pressed)) target->OnPointerUp(pointer_);
    if (TouchTarget* target = Target(pressed); target && clicked) target->OnPointerClick(pointer_);
}

void Input::Wheel(Scene& scene, float steps) {
    NearestTarget(Hit(scene, pointer_.world), [&](TouchTarget& target) { return target.OnWheel(pointer_, steps); });
}

}  // namespace engine
