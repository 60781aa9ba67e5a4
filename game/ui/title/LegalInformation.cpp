#include "game/ui/title/LegalInformation.h"

#include <array>

#include "engine/Engine.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Release.h"
#include "game/framework/window/UIM.h"
#include "game/ui/SoulHelp.h"

namespace duskvale {

std::string LegalInformation::GetLegalInformation(LegalInfoType type) {
    constexpr std::array assets = {"userAgreement", "privacyPolicy", "ageRestriction"};
    const std::string* text = RM::GetText(assets.at(static_cast<std::size_t>(type)));
    return text ? *text : "";
}

void LegalInformation::Read(LegalInfoType type) {
    UIM::Open<SoulHelp>([type](SoulHelp& window) { window.SetContent(GetLegalInformation(type)); });
}

void LegalInformation::ReadPolicyPage() {
    if (!engine::Engine::Get().OpenUrl(Release::Absolute(Release::privacyPolicy))) Read(LegalInfoType::PrivacyPolicy);
}

}  // namespace duskvale
