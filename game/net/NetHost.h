#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/framework/base/Session.h"
#include "game/protocol/records/RewardItemVo.h"

namespace duskvale {

struct GameOverResult;
struct GameStartResult;
struct HunHuoDataVo;
struct LoginResult;

// What the server link asks of the screens and of the run. The program installs a class that does it; this base does
// nothing, so that the link also works without a window.
class NetHost {
  public:
    virtual ~NetHost() = default;

    static NetHost& Now();
    static void Install(std::unique_ptr<NetHost> host);

    // The shared busy overlay; 0 seconds set no deadline.
    virtual void OpenWait(int /*seconds*/, const std::string& /*text*/) {}
    virtual void CloseWait() {}
    // A toast, after a delay if one is given.
    virtual void Tip(const std::string& /*text*/, int /*delayMs*/ = 0) {}
    // The shared question; `answered` runs with the player's answer.
    virtual void Ask(const std::string& /*text*/, bool /*canCancel*/, std::function<void(bool)> /*answered*/) {}

    // The start cannot go on: tells why, and what the player can do; `retry` runs when he wants to try again.
    virtual void StartFailed(const std::string& /*why*/, std::function<void()> /*retry*/) {}
    // The login has ended by itself, and `leave` leads to a new one: at once, or after the run that is played, whose
    // result would be lost. Then the player hears why before.
    virtual void LoginEnded(const std::string& /*why*/, std::function<void()> leave) { leave(); }
    // The title screen's login part. `relogin` starts a new platform login.
    virtual void ShowLogin(bool /*relogin*/) {}
    // Covers the screen, closes every window, ends the player's session and shows the login part with a new platform
    // login.
    virtual void BackToTitle() { Session::EndPlayer(); }

    // The login is accepted; the stores of the player's account do not exist yet.
    virtual void LoggedIn(const LoginResult& /*result*/) {}
    virtual void StaminaChanged(const HunHuoDataVo& /*stamina*/) {}
    // The player's data is in step with the server: the main shell, or the story for a newcomer, can open.
    virtual void SyncPlayerDataOver() {}

    // True during the tutorial's run, which earns no achievements.
    virtual bool IsTutorialRun() { return false; }
    virtual void GameStart(const GameStartResult& /*start*/) {}
    virtual void GameStartFailed() {}
    // May come when nobody waits for it: a run that ended without a connection is reported later.
    virtual void GameOver(int /*gameId*/, const GameOverResult& /*result*/) {}
    virtual void ShowReward(const std::vector<RewardItemVo>& /*items*/) {}
};

}  // namespace duskvale
