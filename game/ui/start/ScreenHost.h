#pragma once
#include "game/net/NetHost.h"

namespace duskvale {

// What the server link asks of the screens, done by the real ones.
class ScreenHost : public NetHost {
  public:
    void OpenWait(int seconds, const std::string& text) override;
    void CloseWait() override;
    void Tip(const std::string& text, int delayMs) override;
    void Ask(const std::string& text, bool canCancel, std::function<void(bool)> answered) override;
    void StartFailed(const std::string& why, std::function<void()> retry) override;
    void ShowLogin(bool relogin) override;
    void BackToTitle() override;
    void LoginEnded(const std::string& why, std::function<void()> leave) override;
    void LoggedIn(const LoginResult& result) override;
    void StaminaChanged(const HunHuoDataVo& stamina) override;
    void SyncPlayerDataOver() override;
    bool IsTutorialRun() override;
    void GameStart(const GameStartResult& start) override;
    void GameStartFailed() override;
    void GameOver(int gameId, const GameOverResult& result) override;
    void ShowReward(const std::vector<RewardItemVo>& items) override;
};

}  // namespace duskvale
