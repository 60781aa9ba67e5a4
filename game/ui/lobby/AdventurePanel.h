#pragma once
#include "game/framework/window/Window.h"

namespace duskvale {

class UIButton;

// The choice between the adventure modes: story levels, the daily challenge and the endless mode.
class AdventurePanel : public Window {
  public:
    void Parts(MonoBind& bind) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    engine::Ref<engine::Image> bg;
    engine::Ref<UIButton> btnClose, btnPve, btnChallenge, btnEndless;
};

}  // namespace duskvale
