#pragma once
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/Window.h"

namespace duskvale {

// A run has been lost: the role has died, or there is no way left.
class GameOverPanel : public Window {
  public:
    static inline const UICfg info{.name = "GameOverPanel", .path = "gameOverPanel", .layer = 2};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;

  private:
    engine::Ref<engine::Object> noWayOut, rips;
    engine::Ref<UIButton> restartBtn, reviveBtn;
    Lifetime opening;
};

}  // namespace duskvale
