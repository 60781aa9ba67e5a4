#pragma once
#include <optional>
#include <vector>

#include "game/framework/base/Callback.h"
#include "game/framework/window/Window.h"
#include "game/protocol/records/RewardItemVo.h"

namespace duskvale {

// A run has been worth something. The server is told, and with its answer a tap leads on to the rewards.
class ResultWindow : public Window {
  public:
    // How long a tap waits for the server's answer, and what it reads meanwhile.
    explicit ResultWindow(int waitSeconds = 10, const char* waitText = "正在请求数据...")
        : waitSeconds(waitSeconds), waitText(waitText) {}

    // The one that is open; none while no run ends.
    static ResultWindow* Now();
    // What the run has brought.
    void GameOver(const std::vector<RewardItemVo>& reward);
    // The player has tapped, and the server has not answered yet.
    bool IsWaiting() const { return _isWait; }

    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;

  protected:
    // The player has seen the result.
    virtual bool CanLeave() const = 0;
    // Of this opening.
    std::optional<Lifetime> opening;

  private:
    void Tap();
    void Wait();
    // The server does not answer.
    void AskToWait();
    void ShowRewards();

    const int waitSeconds;
    const char* const waitText;
    std::optional<std::vector<RewardItemVo>> _reward;
    bool _isWait = false;
    int waitTime = 0;
    // Of the wait that runs.
    std::optional<Lifetime> patience;
};

}  // namespace duskvale
