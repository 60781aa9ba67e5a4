#include "game/ui/SoulHelp.h"

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/ui/ScrollView.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Tools.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/window/CloseWith.h"

namespace duskvale {

void SoulHelp::Describe(engine::Fields& fields) {
    fields("closeBtn", closeBtn)("scroll", scroll)("contentRect", contentRect);
}

void SoulHelp::OnCreated() {
    CloseWith(*closeBtn, *this);
}

void SoulHelp::OnOpen() {
    scroll->locked = true;
}

void SoulHelp::SetContent(const std::string& text) {
    constexpr std::size_t pieceLength = 1000;  // letters that are laid out at a time
    const std::vector<std::string> pieces = Tools::SplitString(text, pieceLength);
    for (const auto& row : textList) row->object().SetActive(false);
    float height = 0;
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        if (i == textList.size()) {
            engine::Object* made = RM::GetPrefab("soulHelpText");
            if (!made) return;
            Extends::SetParentInSpriteGroup(*made, *contentRect);
            textList.push_back(made->Get<engine::Text>());
        }
        engine::Text& row = *textList[i];
        row.object().SetActive(true);
        row.SetText(pieces[i]);
        const float own = row.PreferredHeight(row.object().size().x);
        row.object().SetSize({row.object().size().x, own});
        row.object().SetAnchoredPosition({0, -height});
        height += own;
    }
    contentRect->SetSize({contentRect->size().x, height});
    scroll->locked = false;
    scroll->JumpToStart();
}

}  // namespace duskvale
