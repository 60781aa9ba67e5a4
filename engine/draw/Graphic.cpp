#include "engine/draw/Graphic.h"

#include "engine/assets/Fields.h"
#include "engine/draw/DrawList.h"
#include "engine/scene/Object.h"

namespace engine {

void Graphic::Describe(Fields& fields) {
    fields("color", color)("material", material)("touchTarget", touchTarget)("maskMode", maskMode,
                                                                             {"Inside", "Outside", "Ignore"});
}

void Graphic::AddTo(DrawList& list) {
    list.Add(*this);
}

bool Graphic::ContainsWorld(Vec2 point) const {
    // What is scaled to nothing, as before it pops up, would else take every touch.
    const Transform2D& place = object().worldTransform();
    return place.a * place.d != place.b * place.c && object().ContainsWorld(point);
}

}  // namespace engine
