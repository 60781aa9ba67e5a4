/*
 * Turns a pointer's place on a track into a value, and the value into anchors for the fill and the
 * handle. Pointer events and loading both end in SetValue().
 */
#include "engine/ui/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/Fields.h"
#include "engine/scene/Object.h"

namespace engine {

void Slider::Describe(Fields& fields) {
    fields("fill", fill)("handle", handle)("least", least)("most", most)("whole", whole)("locked", locked);
    fields("value", value_);
}

void Slider::SetValue(float value, bool notify) {
    // The inner max keeps the bounds in order, which std::clamp requires. With whole set and ends
    // 0 and 10, 3.6 becomes 4 and part 0.4.
    value = std::clamp(whole ? std::round(value) : value, least, std::max(least, most));
    const bool changed = value != value_;
    value_ = value;
    const float part = most > least ? (value - least) / (most - least) : 0;
    // Placed even when the value is unchanged, which OnLoaded() relies on.
    if (fill) fill->SetAnchors(fill->anchorMin(), {part, fill->anchorMax().y});
    if (handle) handle->SetAnchors({part, handle->anchorMin().y}, {part, handle->anchorMax().y});
    if (changed && notify && onChange) onChange(value);
}

void Slider::Follow(const Pointer& pointer) {
    if (locked) return;
    const Object& track = handle && handle->parent() ? *handle->parent() : object();
    const Rect rect = track.rect();
    if (rect.width > 0) SetValue(least + (track.ToLocal(pointer.world).x - rect.x) / rect.width * (most - least));
}

}  // namespace engine
