#include "game/ui/settings/Yinsi.h"

#include "engine/assets/Fields.h"
#include "engine/ui/Toggle.h"
#include "game/framework/widget/Tabs.h"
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
    OnTab(tabs, [this](std::size_t tab) {
        SetContent(LegalInformation::GetLegalInformation(static_cast<LegalInfoType>(tab)));
    });
}

}  // namespace duskvale
