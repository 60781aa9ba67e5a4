#include "engine/draw/Mask.h"

#include <algorithm>
#include <vector>

#include "engine/assets/Fields.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Object.h"

namespace engine {
namespace {

// Those that are active now; each takes itself out again.
std::vector<const Mask*> effectMasks;

}  // namespace

void Mask::Describe(Fields& fields) {
    fields("sprite", sprite)("forEffects", forEffects)("left", left)("bottom", bottom)("right", right)("top", top);
}

void Mask::AddTo(DrawList& list) {
    list.Cut(*this);
}

void Mask::OnEnable() {
    if (forEffects) effectMasks.push_back(this);
}

void Mask::OnDisable() {
    std::erase(effectMasks, this);
}

const Mask* Mask::ForEffects() {
    return effectMasks.empty() ? nullptr : effectMasks.back();
}

Rect Mask::Window() const {
    const Rect rect = object().rect();
    return {rect.x + left, rect.y + bottom, std::max(0.f, rect.width - left - right),
            std::max(0.f, rect.height - bottom - top)};
}

bool Mask::ContainsWorld(Vec2 point) const {
    const Rect window = Window();
    const Vec2 local = object().ToLocal(point);
    if (!window.Contains(local)) return false;
    if (!sprite || window.width <= 0 || window.height <= 0) return true;
    return AlphaAt(*sprite, {(local.x - window.x) / window.width, (local.y - window.y) / window.height}) > 0.5f;
}

}  // namespace engine
