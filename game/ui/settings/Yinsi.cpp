#include "game/ui/settings/Yinsi.h"

#include "engine/assets/Fields.h"
#include "engine/ui/Toggle.h"
#include "game/framework/window/UIM.h"

namespace duskvale {

void Yinsi::Open(LegalInfoType type) {
    UIM::Open<Yinsi>([type](Yinsi& window) {
        window.tabs[static_cast<std::size_t>(type)]->Set(true, false);
        window.SetContent(LegalInformation::GetLegalInformation(type));
    });
}

void Yinsi::Describe(engine::Fields& fields) {
    SoulHelp::Describe(fields);
    fields("userAgreement", tabs[0])("privacyPolicy", tabs[1])("ageRestriction", tabs[2]);
}

void Yinsi::OnCreated() {
    SoulHelp::OnCreated();
    for (std::size_t i = 0; i < tabs.size(); ++i) {
        tabs[i]->onChange = [this, type = static_cast<LegalInfoType>(i)](bool isOn) {
            if (isOn) SetContent(LegalInformation::GetLegalInformation(type));
        };
    }
}

}  // namespace duskvale
