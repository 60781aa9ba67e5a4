#include "game/ui/decks/CardGroupRename.h"

#include "engine/assets/Fields.h"
#include "engine/base/Utf8.h"
#include "engine/ui/InputField.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"

namespace duskvale {

void CardGroupRename::Describe(engine::Fields& fields) {
    fields("closeBtn", closeBtn)("okBtn", okBtn)("text", text);
}

void CardGroupRename::OnCreated() {
    CloseWith(*closeBtn, *this);
    okBtn->SetClick([this] { ClickOk(); });
}

void CardGroupRename::ClickOk() {
    constexpr std::size_t longest = 4;
    const std::string name = text->text();
    if (engine::Utf8ToCodePoints(name).size() > longest) return GameTips::Open("组名最长4个字");
    if (name.empty()) return GameTips::Open("组名不能为空");
    EM::Send(DeckRenamed{name});
    UIM::Close(*this);
}

}  // namespace duskvale
