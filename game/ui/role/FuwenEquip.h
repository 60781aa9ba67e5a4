#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/scene/Component.h"

namespace duskvale {

// Tells about a rune that a role wears, for as long as the finger rests on it.
class FuwenEquip : public engine::Component {
  public:
    void OnSelect(int runeItemId);
    void Show();
    void Hide();

    void Describe(engine::Fields& fields) override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    engine::Ref<engine::Image> bg, icon;
    engine::Ref<engine::Text> fwName, remark;
    engine::Ref<engine::Object> stars;
};

}  // namespace duskvale
