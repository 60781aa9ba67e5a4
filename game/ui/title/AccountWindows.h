#pragma once
#include <string>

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
    void OnOpen() override;

  private:
    void BackToTitle();

    engine::Ref<UIButton> startGame, loginBtn, backBtn;
};

// Asks for a phone number and the code that is sent there.
class PhoneWindow : public Window {
  public:
    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  protected:
    virtual PhoneCode& Codes() = 0;
    virtual void SendCode(const std::string& phoneNo) = 0;
    virtual void Finish(const std::string& phoneNo, const std::string& code) = 0;

    engine::Ref<UIButton> loginBtn;

  private:
    void ClickFinish();

    engine::Ref<engine::InputField> phone, code;
    engine::Ref<engine::Text> codeBtnText;
    engine::Ref<UIButton> codeBtn, yinsibtn;
    engine::Ref<engine::Toggle> toggle;
};

class TavikLoginPanel : public PhoneWindow {
  public:
    static inline const UICfg info{
        .name = "TavikLogin", .path = "login", .layer = 2, .openMovie = WindowOpenMovie::Scale};

  protected:
    PhoneCode& Codes() override { return codes; }
    void SendCode(const std::string& phoneNo) override;
    void Finish(const std::string& phoneNo, const std::string& code) override;

  private:
    static inline PhoneCode codes;  // a new window does not shorten the pause
    bool onlogin = false;           // one login at a time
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
