#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/scene/Component.h"

namespace duskvale {

class GameGoods;
class UIButton;

// Tells about some goods, over whatever lists them: what they are for and how many the player has.
class ItemTips : public engine::Component {
  public:
    static void Open(const GameGoods& goods);
    // At once, for who leaves the game.
    static void Hide();

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    void Show(const GameGoods& goods);
    void OnClickClose();

    static inline engine::Ref<ItemTips> ins;
    engine::Ref<engine::Image> mask, icon, border, light;
    engine::Ref<engine::Text> nameTxt, remark, nowHave;
    engine::Ref<engine::Object> window, starsLayer, fragment;
    engine::Ref<UIButton> closeBtn;
};

}  // namespace duskvale
