#include "game/framework/widget/OnOff.h"

#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "engine/draw/Image.h"
#include "engine/scene/Object.h"
#include "engine/tween/Tween.h"
#include "game/framework/widget/Shortcuts.h"

namespace duskvale {
namespace {

constexpr float slideTime = 0.2f;

const char* Name(bool value) {
    return value ? "True" : "False";
}

}  // namespace

void OnOff::Describe(engine::Fields& fields) {
    fields("off", off)("on", on)("layer", layer)("state", state);
}

float OnOff::KnobX() const {
    return state ? object().size().x - layer->size().x : 0;
}

void OnOff::SetState(bool value) {
    state = value;
    engine::Tweens& tweens = Tweens();
    if (layer) {
        tweens.Stop(*layer);
        layer->SetAnchoredPosition({KnobX(), layer->anchoredPosition().y});
    }
    if (on) {
        tweens.Stop(*on);
        on->color = {1, 1, 1, state ? 1.f : 0.f};
    }
    if (off) {
        tweens.Stop(*off);
        off->color = {1, 1, 1, state ? 0.f : 1.f};
    }
}

void OnOff::OnPointerClick(const engine::Pointer&) {
    state = !state;
    engine::Tweens& tweens = Tweens();
    if (layer) {
        tweens.Stop(*layer);
        tweens.MoveAnchored(*layer, {KnobX(), layer->anchoredPosition().y}, slideTime);
    }
    if (on) {
        tweens.Stop(*on);
        tweens.Fade(*on, state ? 1.f : 0.f, slideTime);
    }
    if (off) {
        tweens.Stop(*off);
        tweens.Fade(*off, state ? 0.f : 1.f, slideTime);
    }
    engine::Log::Info(Name(state));
    OnValueChange();
}

}  // namespace duskvale
