#pragma once
#include <optional>
#include <vector>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/framework/base/Callback.h"
#include "game/framework/window/Window.h"
#include "game/protocol/records/RewardItemVo.h"

namespace duskvale {

// A run has been won. The server is told, and with its answer a tap leads on to the rewards.
class SettlementWindow : public Window {
  public:
    static inline const UICfg info{.name = "SettlmentWindow", .path = "SettlementWindow", .layer = 1};

    // What the run has brought.
    void GameOver(const std::vector<RewardItemVo>& reward);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;

  private:
    void Tap();
    void Wait();
    // The server does not answer.
    void AskToWait();
    void ShowRewards();

    engine::Ref<engine::Text> stepText, expText, titleText, hint;
    engine::Ref<engine::Image> avatar;
    engine::Ref<engine::Object> rays, panel;
    std::optional<std::vector<RewardItemVo>> _reward;
    bool _canTouch = false;
    bool _isWait = false;
    int waitTime = 0;
    // Of this opening, and of the wait that runs.
    std::optional<Lifetime> opening, patience;
};

}  // namespace duskvale
