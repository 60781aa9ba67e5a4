#pragma once
#include "game/framework/window/Window.h"

namespace duskvale {

class UIButton;

// Where the materials for cards come from.
class LuckyHelp : public Window {
  public:
    static inline const UICfg info{.name = "LuckyHelp",
                                   .path = "luckyHelpPanel",
                                   .layer = 3,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;

  private:
    void Add(const std::string& name, const std::string& picture, const std::string& source);

    engine::Ref<UIButton> closeBtn;
    engine::Ref<engine::Object> materials;
};

}  // namespace duskvale
