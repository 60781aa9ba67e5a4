#include "game/framework/window/CloseWith.h"

#include "game/framework/widget/Extends.h"
#include "game/framework/window/UIM.h"

namespace duskvale {

void CloseWith(UIButton& button, Window& window) {
    const auto close = [&window] { UIM::Close(window); };
    button.SetClick(close);
    Extends::AddClick(window.mask->object(), close, false);
}

}  // namespace duskvale
