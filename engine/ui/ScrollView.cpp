/*
 * Moves a content object beneath a viewport by finger, wheel and its own momentum, and brings it
 * back when an edge shows. Gap() is the shared measure: a drag softens it with Give(), the wheel
 * removes it at once through Clamp(), and OnLateFrame() closes it over several frames. While a
 * drag lasts, OnLateFrame() just measures the speed into velocity_, which carries the content on
 * after the finger lifts.
 */
#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/Fields.h"
#include "engine/scene/Object.h"

namespace engine {
namespace {

constexpr float returnTime = 0.1f;  // seconds in which most of a gap is closed
constexpr float slowest = 5;        // units a second; below it the content rests

// How far an edge gives when it is pulled by `pull`: ever harder, never more than the whole view.
float Give(float pull, float view) {
    if (view <= 0) return 0;
    const float size = std::abs(pull);
    // For a view of 1000, a pull of 200 gives 99 and a pull of 1000 gives 355.
    return std::copysign((1 - 1 / (size * 0.55f / view + 1)) * view, pull);
}

}  // namespace

void ScrollView::Describe(Fields& fields) {
    fields.Optional("viewport", viewport)("content", content)("horizontal", horizontal)("vertical", vertical);
    fields("locked", locked)("wheelStep", wheelStep)("glide", glide);
}

Object& ScrollView::Viewport() const {
    return viewport ? *viewport : object();
}

// Compares edges in the viewport's space, where y grows upwards. With a window from 0 to 100, a
// content from 20 to 220 yields -20 and one from -30 to 170 yields 0. A direction that is switched
// off stays at 0.
Vec2 ScrollView::Gap() const {
    const Rect window = Viewport().rect(), inner = content->rect();
    const Vec2 at = content->localPosition();
    const Vec2 min = at + inner.Min() * content->scale(), max = at + inner.Max() * content->scale();
    Vec2 gap;
    if (horizontal) {
        if (min.x > window.Min().x || max.x - min.x <= window.width)
            gap.x = window.Min().x - min.x;  // small contents keep to the left
        else if (max.x < window.Max().x)
            gap.x = window.Max().x - max.x;
    }
    if (vertical) {
        if (max.y < window.Max().y || max.y - min.y <= window.height)
            gap.y = window.Max().y - max.y;  // and to the top
        else if (min.y > window.Min().y)
            gap.y = window.Min().y - min.y;
    }
    return gap;
}

void ScrollView::MoveBy(Vec2 way) {
    // Without a move onMove stays silent, so a Clamp() that finds no gap tells nobody.
    if (way == Vec2{}) return;
    content->SetAnchoredPosition(content->anchoredPosition() + way);
    if (onMove) onMove();
}

void ScrollView::Clamp() {
    if (!content) return;
    MoveBy(Gap());
}

void ScrollView::JumpToStart() {
    if (!content) return;
    Stop();
    const Rect window = Viewport().rect(), inner = content->rect();
    const Vec2 corner = content->localPosition() + Vec2{inner.Min().x, inner.Max().y} * content->scale();
    MoveBy({horizontal ? window.Min().x - corner.x : 0, vertical ? window.Max().y - corner.y : 0});
}

bool ScrollView::TakesDrag(Vec2 way) const {
    if (locked || !content) return false;
    return (horizontal && std::abs(way.x) >= std::abs(way.y)) || (vertical && std::abs(way.y) >= std::abs(way.x));
}

void ScrollView::OnPointerDrag(const Pointer& pointer) {
    if (!content || locked) return;
    const Vec2 at = Viewport().ToLocal(pointer.world), place = content->localPosition();
    if (!dragging_) {
        dragging_ = true;
        // The first event just takes hold; the content moves from the second on.
        grip_ = at - place;
        last_ = place;
        return;
    }
    Vec2 way = at - grip_ - place;
    if (!horizontal) way.x = 0;
    if (!vertical) way.y = 0;
    // To where the finger is, and then back by what the edge resists.
    content->SetAnchoredPosition(content->anchoredPosition() + way);
    // The grip is fixed, so each event starts again from the place without resistance, which
    // therefore does not add up. Pulled 200 past the left edge of a view 1000 wide, the gap is
    // -200 and the content ends 99 past it.
    const Vec2 gap = Gap();
    const Rect window = Viewport().rect();
    content->SetAnchoredPosition(content->anchoredPosition() + gap +
                                 Vec2{Give(-gap.x, window.width), Give(-gap.y, window.height)});
    if (onMove) onMove();
}

void ScrollView::OnDragEnd(const Pointer&) {
    // velocity_ is kept here: it is what makes a flick glide on.
    dragging_ = false;
}

void ScrollView::OnDisable() {
    dragging_ = false;
    Stop();
}

bool ScrollView::OnWheel(const Pointer&, float steps) {
    if (!content || locked) return false;
    Stop();
    MoveBy(vertical ? Vec2{0, -steps * wheelStep} : Vec2{steps * wheelStep, 0});
    // The wheel gets no give at the edges.
    Clamp();
    return true;
}

void ScrollView::OnLateFrame(float seconds) {
    if (!content || seconds <= 0) return;
    if (dragging_) {
        // Smoothed: fingers tremble, and some frames bring no movement.
        const Vec2 now = (content->localPosition() - last_) / seconds;
        // At 60 frames a second the speed takes over a sixth of the difference per frame.
        velocity_ += (now - velocity_) * std::min(1.f, seconds * 10);
        last_ = content->localPosition();
        return;
    }
    const Vec2 gap = Gap();
    if (gap == Vec2{} && velocity_ == Vec2{}) return;
    // Tied to time and not to the number of frames: 63% of a gap is gone after 0.1 seconds.
    const float back = 1 - std::exp(-seconds / returnTime);
    const auto step = [&](float gap, float& velocity) {
        // While an edge shows, the speed falls to a quarter within 0.1 seconds.
        velocity *= std::pow(gap == 0 ? glide : 1e-6f, seconds);
        // Slow speeds become exactly 0, and a gap below half a unit is closed in one step;
        // otherwise the content would creep on.
        if (std::abs(velocity) < slowest) velocity = 0;
        return velocity * seconds + (std::abs(gap) < 0.5f ? gap : gap * back);
    };
    MoveBy({step(gap.x, velocity_.x), step(gap.y, velocity_.y)});
}

}  // namespace engine
