#pragma once
#include <string>

namespace duskvale {

// The platform's messages to the game.
class PlatformCallBack {
  public:
    // Between the user id and the session id of LoginSuc.
    static constexpr const char* separator = "@-@";
    // How many logouts there have been.
    static int logouts;

    static void PlatformInitSuc();
    static void LoginSuc(const std::string& ids);
    static void LoginFail(const std::string& message);
    // "suc", or the reason why the player may not play.
    static void AgeCheckResult(const std::string& result);
    static void GetAgeResult() {}
    static void Logout();
};

}  // namespace duskvale
