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
    return object().ContainsWorld(point);
}

}  // namespace engine
