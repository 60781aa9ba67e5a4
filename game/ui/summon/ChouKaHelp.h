#pragma once
#include <array>

#include "game/framework/window/Window.h"

namespace engine {
class Text;
}

namespace duskvale {

class UIButton;

// How likely each rarity is, and what is promised.
class ChouKaHelp : public Window {
  public:
    static inline const UICfg info{.name = "ChouKaHelp",
                                   .path = "choukaHelpPanel",
                                   .layer = 3,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale};

    void OpenHelp();

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;

  private:
    engine::Ref<UIButton> closeBtn;
    std::array<engine::Ref<engine::Text>, 5> rate;
    engine::Ref<engine::Text> countText, bestRate;
    engine::Ref<engine::Image> icon;
};

}  // namespace duskvale
