#pragma once
#include <functional>
#include <string>

#include "game/framework/window/Window.h"

namespace engine {
class Text;
}

namespace duskvale {

class UIButton;

// The shared question: a text, OK and, where wanted, Cancel.
class Confirm : public Window {
  public:
    static inline const UICfg info{
        .name = "Confirm", .path = "confirm", .layer = 5, .openMovie = WindowOpenMovie::Scale};

    using Result = std::function<void(bool isOk)>;

    // The text may be a language key. The answer comes once, when the dialog is closed already, so that it may ask the
    // next question. A new question takes the place of one that is still open, whose answer never comes.
    static void Open(const std::string& text, Result callback, bool canCancel);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;

  private:
    void Answer(bool isOk);

    engine::Ref<engine::Text> text;
    engine::Ref<UIButton> ok, cancel;
    Result result;
};

}  // namespace duskvale
