#pragma once
#include <string>

#include "game/framework/window/UIM.h"

namespace engine {
class Text;
}

namespace duskvale {

class ShiBanBtn;
class UIButton;

// The shell around all screens of a player who is logged in: the background with what drifts before it, the currencies,
// the sparks at the finger and the back key. It opens the first screen.
class MainUI : public Window {
  public:
    static inline const UICfg info{.name = "MainUi", .path = "mainUI", .isBase = true};

    // Again when a newcomer has chosen a name.
    void OpenStart();
    // The landscape, and the environment before it: below the windows of the lobby or behind the board of a run.
    void SetBgAndFg(const std::string& background, const std::string& environment, bool isLobby, bool showFg);
    void SetShiBanShow(bool show);
    // Opens the window that suits the end of the run; nothing while it goes on.
    static void RunEnded();
    // A reward flies from a place of the canvas to `target`.
    void DoAdCountAddAnimation(engine::Vec2 from, engine::Vec2 target);
    // The back key, where nothing on the screen leads back.
    void AskToQuit();

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;
    void OnDestroy() override;
    void OnResize() override;
    bool WantsFrames() const override { return true; }
    void OnLateFrame(float seconds) override;

  private:
    void SetMaterials();
    void OnUIWindowChange(const UIM::Windows& windows);
    BasicCallback<const UIM::Windows&> WindowChange();
    void FollowFinger();

    engine::Ref<engine::Object> fg, zuanshiBox, hunhuoBox;
    engine::Ref<engine::Image> bg;
    engine::Ref<engine::Text> zuanshiVal, hunHuoVal;
    engine::Ref<UIButton> zuanshiBtn, hunhuoBtn;
    engine::Ref<ShiBanBtn> shiBanBtn;

    int _touchTick = 0;  // frames since the finger came down
    engine::Ref<engine::Object> _touchMoveEffect;
};

}  // namespace duskvale
