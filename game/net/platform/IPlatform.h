#pragma once
#include <string>

namespace duskvale {

// The platform that knows who the player is: a publisher's kit on a phone, an account of this machine elsewhere.
// It answers later, through PlatformCallBack.
class IPlatform {
  public:
    virtual ~IPlatform() = default;
    virtual void AutoLogin() = 0;
    virtual void Login() = 0;
    virtual void Logout() = 0;
    virtual void CheckAge() = 0;
    virtual int GetAge() = 0;
    // Tells the platform who plays: type 0 when the main interface opens, 1 when a new player has chosen a name.
    virtual void LoginRole(const std::string& roleName, int type) = 0;
    virtual void ShowUpgrade(const std::string& url) = 0;
};

}  // namespace duskvale
