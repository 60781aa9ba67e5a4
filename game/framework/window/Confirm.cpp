#include "game/framework/window/Confirm.h"

#include <utility>

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "game/framework/text/LocalText.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/UIM.h"

namespace duskvale {

void Confirm::Open(const std::string& text, Result callback, bool canCancel) {
    UIM::Open<Confirm>([=](Confirm& dialog) {
        dialog.text->SetText(LocalText::Get(text));
        dialog.result = callback;
        dialog.cancel->object().SetActive(canCancel);
    });
}

void Confirm::Describe(engine::Fields& fields) {
    fields("text", text)("ok", ok)("cancel", cancel);
}

void Confirm::OnCreated() {
    ok->SetClick([this] { Answer(true); });
    cancel->SetClick([this] { Answer(false); });
    cancel->leadsBack = true;
}

void Confirm::Answer(bool isOk) {
    UIM::Close(*this);
    // Taken out first: it may ask again.
    if (const Result answered = std::exchange(result, nullptr)) answered(isOk);
}

}  // namespace duskvale
