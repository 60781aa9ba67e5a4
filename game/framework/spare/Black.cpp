#include "game/framework/spare/Black.h"

#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "engine/draw/Graphic.h"
#include "engine/scene/Object.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"

namespace duskvale {

void Black::Describe(engine::Fields& fields) {
    fields("isBlack", _isBlack);
}

void Black::OnCreate() {
    if (_isBlack) isBlack(true);
}

void Black::isBlack(bool value) {
    engine::Log::Info(value ? "set True" : "set False");
    _isBlack = value;
    const engine::MaterialPtr gray = value ? GrayMaterial() : nullptr;
    object().Walk(
        [&](engine::Object& each) {
            if (engine::Graphic* sprite = Extends::SpriteOf(each)) sprite->material = gray;
        },
        false);
}

}  // namespace duskvale
