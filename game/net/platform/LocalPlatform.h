#pragma once
#include "game/net/platform/IPlatform.h"

namespace duskvale {

// The account of this machine in place of a publisher's platform. Answers come with the next frame.
class LocalPlatform : public IPlatform {
  public:
    void AutoLogin() override { Login(); }
    void Login() override;
    void Logout() override;
    void CheckAge() override;
    int GetAge() override { return 0; }
    // Nobody else wants to know.
    void LoginRole(const std::string&, int) override {}
    void ShowUpgrade(const std::string& url) override;
};

}  // namespace duskvale
