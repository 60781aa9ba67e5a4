#include "game/ui/decks/CardFilter.h"

#include "engine/draw/Image.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"

namespace duskvale {

void CardFilter::OnLoaded() {
    buttons = object().GetAllBelow<UIButton>();
    for (std::size_t i = 0; i < buttons.size(); ++i) {
        buttons[i]->SetClick([this, kind = static_cast<int>(i) + All] {
            Select(kind == selected ? All : kind);
            if (onSelect) onSelect(selected);
        });
    }
    Reset();
}

void CardFilter::Select(int kind) {
    selected = kind;
    for (std::size_t i = 0; i < buttons.size(); ++i) {
        const bool isChosen = static_cast<int>(i) + All == selected;
        buttons[i]->image()->sprite = RM::GetSprite(isChosen ? "button_gold" : "panel_dim");
    }
}

}  // namespace duskvale
