#include "game/board/effects/ObjLayerUtils.h"

#include "engine/assets/Fields.h"
#include "game/framework/window/UIM.h"

namespace duskvale {

void ObjLayerUtils::Describe(engine::Fields& fields) {
    fields("effectMaterials", effectMaterials);
}

void ObjLayerUtils::ResetLayer() {
    if (!_ins) return;
    constexpr float everywhere = 0, insideTheMask = 3;
    const float comparison = UIM::IsShow("book") ? insideTheMask : everywhere;
    for (const engine::MaterialPtr& material : _ins->effectMaterials) {
        const auto found = material->values.find("_StencilComp");
        if (found != material->values.end()) found->second = comparison;
    }
}

}  // namespace duskvale
