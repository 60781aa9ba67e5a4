#pragma once
#include "game/ui/title/AccountWindows.h"

namespace duskvale {

// Binds a phone number to the account of the player.
class BindPanel : public PhoneWindow {
  public:
    static inline const UICfg info{
        .name = "PhoneNoBindPanel", .path = "bindPanel", .layer = 2, .openMovie = WindowOpenMovie::Scale};

    void OnOpen() override;

  protected:
    PhoneCode& Codes() override { return codes; }
    void SendCode(const std::string& phoneNo) override;
    void Finish(const std::string& phoneNo, const std::string& code) override;

  private:
    void ShowState();

    static inline PhoneCode codes;  // a new window does not shorten the pause
};

}  // namespace duskvale
