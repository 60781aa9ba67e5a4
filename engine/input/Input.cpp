#include "engine/input/Input.h"

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"
#include "engine/draw/Graphic.h"
#include "engine/draw/Mask.h"
#include "engine/scene/Scene.h"

namespace engine {
namespace {

constexpr float dragStart = 10;  // canvas units

// A fingertip needs some 7 mm on a phone. What is smaller takes touches beside it, too, unless they meet something
// that is as small.
constexpr float fingertip = 80;  // canvas units

bool IsSmall(const Object& object) {
    const Vec2 size = object.size();
    if (std::min(size.x, size.y) >= fingertip) return false;
    for (const auto& component : object.components())
        if (component->enabled() && dynamic_cast<TouchTarget*>(component.get())) return true;
    return false;
}

bool IsBeside(const Object& object, Vec2 world) {
    const Vec2 point = object.ToLocal(world);
    const Rect rect = object.rect();
    const float x = std::max(0.f, (fingertip - rect.width) / 2), y = std::max(0.f, (fingertip - rect.height) / 2);
    return Rect{rect.x - x, rect.y - y, rect.width + 2 * x, rect.height + 2 * y}.Contains(point);
}

struct HitSearch {
    Vec2 point;
    Graphic* found = nullptr;
    int foundOrder = 0;
    Graphic* beside = nullptr;  // in front of what was found
    int besideOrder = 0;

    void Take(Graphic& graphic, int order) {
        if (!graphic.touchTarget || (found && order < foundOrder)) return;
        if (graphic.ContainsWorld(point)) {
            found = &graphic;
            foundOrder = order;
            if (order >= besideOrder) beside = nullptr;
        } else if ((!beside || order >= besideOrder) && IsSmall(graphic.object()) && IsBeside(graphic.object(), point)) {
            beside = &graphic;
            besideOrder = order;
        }
    }

    void Visit(const Object& object, int order, int shift) {
        if (!object.activeSelf() || !object.touchable) return;
        order = object.order().value_or(order);
        shift += object.orderShift;
        for (const auto& component : object.components()) {
            if (!component->enabled()) continue;
            if (auto* graphic = dynamic_cast<Graphic*>(component.get())) {
                Take(*graphic, order + shift);  // later in the tree lies in front among equals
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
    const bool isTaken = search.found && IsSmall(search.found->object());
    return search.beside && !isTaken ? search.beside : search.found;
}

void Input::Post(Event event) {
    events_.push_back(std::move(event));
}

void Input::LetGo() {
    if (!held_) return;
    Post({Kind::Move, downScreen_});
    Post({Kind::Lost, downScreen_});
}

void Input::Frame(Scene& scene, Vec2 canvas, Vec2 screenSize) {
    wentDown_ = wentUp_ = false;
    const Vec2 before = pointer_.screen;
    size_t taken = 0;
    for (; taken < events_.size(); ++taken) {
        const Event event = events_[taken];  // a copy: handlers may post
        const bool button = event.kind == Kind::Down || event.kind == Kind::Up || event.kind == Kind::Lost;
        if (event.kind == Kind::Lost && pointer_.screen != before) break;  // first everybody sees it back at its place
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
            if (held_) Up(scene, true);
            break;
        case Kind::Lost:
            if (held_) Up(scene, false);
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
    downScreen_ = pointer_.screen;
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

void Input::Up(Scene& scene, bool mayClick) {
    if (pointer_.world != downAt_) Drag();  // the last stretch, when it came with the release
    held_ = false;
    wentUp_ = true;
    const Ref<Component> pressed = std::exchange(pressed_, nullptr);
    const Ref<Component> dragged = std::exchange(dragged_, nullptr);
    if (TouchTarget* target = Target(dragged)) target->OnDragEnd(pointer_);
    const bool clicked = mayClick && !dragged && pressed && NearestTarget(Hit(scene, pointer_.world)) == pressed;
    if (TouchTarget* target = Target(pressed)) target->OnPointerUp(pointer_);
    if (TouchTarget* target = Target(pressed); target && clicked) target->OnPointerClick(pointer_);
}

void Input::Wheel(Scene& scene, float steps) {
    NearestTarget(Hit(scene, pointer_.world), [&](TouchTarget& target) { return target.OnWheel(pointer_, steps); });
}

}  // namespace engine
