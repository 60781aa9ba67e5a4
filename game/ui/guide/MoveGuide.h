#pragma once
#include "game/framework/window/Window.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// Shows the player where to drag his role. Until it closes the board takes no other move.
class MoveGuide : public Window {
  public:
    static inline const UICfg info{.name = "MoveGuide", .path = "moveGuide", .layer = 3};

    // Without a direction the role stays where it is.
    static void Open(MoveDir dir);
    static void Close();

    void Describe(engine::Fields& fields) override;
    void OnClosed() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    engine::Ref<engine::Object> jiantou;
    MoveDir dir = MoveDir::None;
};

}  // namespace duskvale
