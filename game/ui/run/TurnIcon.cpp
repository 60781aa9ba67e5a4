#include "game/ui/run/TurnIcon.h"

#include "engine/assets/Fields.h"
#include "engine/scene/Object.h"
#include "game/framework/assets/RM.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Shortcuts.h"

namespace duskvale {

void TurnIcon::Describe(engine::Fields& fields) {
    fields("image", image);
}

void TurnIcon::Show(bool mine) {
    constexpr int readMs = 2000;
    Hide();
    image->sprite = RM::GetSprite(mine ? "pvp_icon_nidehuihe" : "pvp_icon_difanghuihe");
    image->color = {};
    image->object().SetScale(1);
    image->object().SetActive(true);
    FM::Delay(readMs, {shown, [this] {
                           Tweens().Fade(*image, 0, 0.8f);
                           Tweens().Scale(image->object(), 0.0f, 0.5f).SetEase(engine::Ease::OutCubic);
                       }});
}

void TurnIcon::Hide() {
    shown.Renew();
    Tweens().Stop(*image);
    Tweens().Stop(image->object());
    image->object().SetActive(false);
}

}  // namespace duskvale
