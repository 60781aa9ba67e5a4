#pragma once
#include <array>
#include <string>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/scene/Component.h"
#include "engine/scene/Object.h"

namespace duskvale {

class UIButton;

// Tells over the board what three crystals have made, until it has been read or the player goes on.
class CrystalRemark : public engine::Component {
  public:
    // The colours of the crystals, and what they give.
    static void Show(const std::string& key, const std::string& text);
    // The picture of a crystal, by the digit of its colour in a formula's key.
    static std::string Sprite(char color);

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;
    bool WantsFrames() const override { return true; }
    void OnLateFrame(float seconds) override;

  private:
    void Open(const std::string& key, const std::string& text);
    void Hide();
    void Exit();

    static inline engine::Ref<CrystalRemark> ins;
    engine::Ref<UIButton> close;
    engine::Ref<engine::Text> content;
    engine::Ref<engine::Object> contentBox, crystalBox;  // the box grows and shrinks
    engine::Ref<engine::Image> contentBg;
    std::array<engine::Ref<engine::Image>, 3> crystalList;
    bool isShow = false;
};

}  // namespace duskvale
