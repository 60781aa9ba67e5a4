#pragma once
#include <string>

#include "game/framework/window/Window.h"

namespace engine {
class InputField;
}

namespace duskvale {

class UIButton;

struct DeckRenamed {
    static constexpr const char* Name = "CardGroupChangeName";
    std::string name;
};

// Asks for the name of a deck.
class CardGroupRename : public Window {
  public:
    static inline const UICfg info{.name = "CardGroupRename",
                                   .path = "cardGroupRename",
                                   .layer = 3,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;

  private:
    void ClickOk();

    engine::Ref<UIButton> closeBtn, okBtn;
    engine::Ref<engine::InputField> text;
};

}  // namespace duskvale
