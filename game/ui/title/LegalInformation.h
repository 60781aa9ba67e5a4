#pragma once
#include <string>

namespace duskvale {

enum class LegalInfoType { UserAgreement, PrivacyPolicy, AgeRestriction };

// The legal texts of the title screen, from the texts of the build.
struct LegalInformation {
    static std::string GetLegalInformation(LegalInfoType type);  // empty when the build has none
    static void Read(LegalInfoType type);                        // opens it
    // The privacy policy as a web page, or here when there is no browser.
    static void ReadPolicyPage();
};

}  // namespace duskvale
