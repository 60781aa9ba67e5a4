#pragma once
#include <string>
#include <vector>

#include "game/framework/window/Window.h"

namespace engine {
class ScrollView;
class Text;
}  // namespace engine

namespace duskvale {

class UIButton;

// Shows a long text: rules, help, agreements.
class SoulHelp : public Window {
  public:
    static inline const UICfg info{.name = "SoulHelpPanel",
                                   .path = "SoulHelpPanel",
                                   .layer = 3,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale};

    void SetContent(const std::string& text);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    engine::Ref<UIButton> closeBtn;
    engine::Ref<engine::ScrollView> scroll;
    engine::Ref<engine::Object> contentRect;
    std::vector<engine::Ref<engine::Text>> textList;  // pieces of the text, one below the other
};

}  // namespace duskvale
