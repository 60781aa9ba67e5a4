#pragma once
#include "game/framework/window/Window.h"
#include "game/ui/title/PhoneCode.h"

namespace engine {
class InputField;
class Text;
class Toggle;
}  // namespace engine

namespace duskvale {

class UIButton;

// The way into the game with an account of its own, in place of the platform's: a start window, the login by phone,
// and the real name that the law asks for.

class StartPanel : public Window {
  public:
    static inline const UICfg info{.name = "StartPanel", .path = "startPanel", .layer = 1};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnStart() override;

  private:
    engine::Ref<UIButton> startGame, loginBtn;
};

// Login with a code that is sent to the phone.
class TavikLoginPanel : public Window {
  public:
    static inline const UICfg info{
        .name = "TavikLogin", .path = "login", .layer = 2, .openMovie = WindowOpenMovie::Scale};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void Login();

    static inline PhoneCode codes;  // a new window does not shorten the pause
    bool onlogin = false;           // one login at a time
    engine::Ref<engine::InputField> phone, code;
    engine::Ref<engine::Text> codeBtnText;
    engine::Ref<UIButton> codeBtn, loginBtn, yinsibtn;
    engine::Ref<engine::Toggle> toggle;
};

// Tells that a real name is needed, and leads to its form.
class TavikShiming : public Window {
  public:
    static inline const UICfg info{
        .name = "TavikShiming", .path = "Shiming", .layer = 4, .openMovie = WindowOpenMovie::Scale};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;

  private:
    engine::Ref<UIButton> checkBtn;
};

// The real name and its number.
class TavikTrueName : public Window {
  public:
    static inline const UICfg info{
        .name = "TavikTrueName", .path = "trueName", .layer = 2, .openMovie = WindowOpenMovie::Scale};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;

  private:
    void OnClickLogin();

    engine::Ref<engine::InputField> nameInput, idInput;
    engine::Ref<UIButton> loginBtn, yinsibtn;
    engine::Ref<engine::Toggle> toggle;
};

}  // namespace duskvale
