#include "engine/input/Input.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <utility>

#include "engine/base/Log.h"
#include "engine/draw/Graphic.h"
#include "engine/draw/Mask.h"
#include "engine/scene/Scene.h"

namespace engine {
namespace {

constexpr float dragStart = 10;  // canvas units

// A fingertip covers some 7 mm of a phone. What is narrower takes the touches beside it, too, unless they meet another
// control. What is wider than three of them is none, but the ground on which controls lie.
constexpr float fingertip = 80, ground = 3 * fingertip;  // canvas units

// Calls visit(Graphic&, order) for all that take touches, wherever they are. Only those that a mask hides at `point`
// are left out. Among equals, later ones are in front.
template <class F>
void EachTouchable(const Object& object, Vec2 point, const F& visit, int order = 0, int shift = 0) {
    if (!object.activeSelf() || !object.touchable) return;
    order = object.order().value_or(order);
    shift += object.orderShift;
    for (const auto& component : object.components()) {
        if (!component->enabled()) continue;
        if (auto* graphic = dynamic_cast<Graphic*>(component.get())) {
            if (graphic->touchTarget) visit(*graphic, order + shift);
        } else if (auto* mask = dynamic_cast<Mask*>(component.get())) {
            if (!mask->ContainsWorld(point)) return;
        }
    }
    for (const auto& child : object.children()) EachTouchable(*child, point, visit, order, shift);
}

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

Vec2 SizeOnCanvas(const Object& object) {
    const Vec2 way = object.ToWorld(object.rect().Max()) - object.ToWorld(object.rect().Min());
    return {std::abs(way.x), std::abs(way.y)};
}

float Width(const Object& object) {
    const Vec2 size = SizeOnCanvas(object);
    return std::min(size.x, size.y);
}

// How far a finger at this point has missed it; none when it is not so small that it could.
std::optional<float> Miss(const Object& object, Vec2 point) {
    const Vec2 size = SizeOnCanvas(object), way = point - object.ToWorld(object.rect().Center());
    if (size.x <= 0 || size.y <= 0 || std::min(size.x, size.y) >= fingertip) return {};
    const Vec2 outside{std::max(0.f, std::abs(way.x) - size.x / 2), std::max(0.f, std::abs(way.y) - size.y / 2)};
    const Vec2 reach{std::max(0.f, (fingertip - size.x) / 2), std::max(0.f, (fingertip - size.y) / 2)};
    if (outside.x > reach.x || outside.y > reach.y) return {};
    return outside.Length();
}

}  // namespace

Graphic* Input::Hit(Scene& scene, Vec2 world) {
    Graphic* found = nullptr;
    int front = std::numeric_limits<int>::min();
    EachTouchable(scene.root(), world, [&](Graphic& graphic, int order) {
        if (order < front || !graphic.ContainsWorld(world)) return;
        found = &graphic;
        front = order;
    });
    const Ref<Component> touched = NearestTarget(found);
    const float width = touched ? std::max(Width(found->object()), Width(touched->object())) : ground;
    if (width < fingertip) return found;

    Graphic* beside = nullptr;
    float nearest = fingertip;
    bool isInFront = !found;
    EachTouchable(scene.root(), world, [&](Graphic& graphic, int order) {
        if (&graphic == found) isInFront = true;
        if (order < front || (order == front && !isInFront)) return;
        const std::optional<float> miss = Miss(graphic.object(), world);
        const Ref<Component> target = miss && *miss < nearest ? NearestTarget(&graphic) : nullptr;
        if (!target || Width(target->object()) >= fingertip) return;
        if (width < ground && !target->object().IsBelow(touched->object())) return;
        beside = &graphic;
        nearest = *miss;
    });
    return beside ? beside : found;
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
        const bool button = event.kind == Kind::Down || event.kind == Kind::Up || event.kind == Kind::Lost;
        if (button && (wentDown_ || wentUp_)) break;
        if (event.kind == Kind::Lost) {
            const bool isBack = !held_ || pointer_.screen == down_.screen;
            if (held_) pointer_ = down_;
            if (!isBack) break;  // for one frame everybody sees it there
        } else if (button || event.kind == Kind::Move || event.kind == Kind::Wheel) {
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
    down_ = pointer_;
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
    const Vec2 way = pointer_.world - down_.world;
    if (!dragged_ && touched_ && way.Length() >= dragStart) {
        dragged_ = NearestTarget(touched_.Get(), [&](TouchTarget& target) { return target.TakesDrag(way); });
        if (dragged_ && dragged_ != pressed_) {
            const Ref<Component> released = std::exchange(pressed_, nullptr);
            if (TouchTarget* target = Target(released)) target->OnPointerUp(pointer_);
        }
    }
    if (TouchTarget* target = Target(dragged_)) target->OnPointerDrag(pointer_);
}

void Input::Up(Scene& scene, bool isMeant) {
    if (pointer_.world != down_.world) Drag();  // the last stretch, when it came with the release
    held_ = false;
    wentUp_ = true;
    const Ref<Component> pressed = std::exchange(pressed_, nullptr);
    const Ref<Component> dragged = std::exchange(dragged_, nullptr);
    if (TouchTarget* target = Target(dragged)) target->OnDragEnd(pointer_);
    const bool clicked = isMeant && !dragged && pressed && NearestTarget(Hit(scene, pointer_.world)) == pressed;
    if (TouchTarget* target = Target(pressed))
        isMeant ? target->OnPointerUp(pointer_) : target->OnPointerLost(pointer_);
    if (TouchTarget* target = Target(pressed); target && clicked) target->OnPointerClick(pointer_);
}

void Input::Wheel(Scene& scene, float steps) {
    NearestTarget(Hit(scene, pointer_.world), [&](TouchTarget& target) { return target.OnWheel(pointer_, steps); });
}

}  // namespace engine
