#pragma once
#include "game/framework/window/Window.h"

namespace duskvale {

class UIButton;

// The choice between the adventure modes: the endless mode, the daily challenge, and one that is still to come.
class AdventurePanel : public Window {
  public:
    static inline const UICfg info{
        .name = "AdventurePanel", .path = "adventurePanel", .layer = 1, .resConfigs = Atlases({"adventure_atlas"})};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    engine::Ref<engine::Image> bg;
    engine::Ref<UIButton> btnClose, btnPve, btnChallenge, btnEndless;
};

}  // namespace duskvale
