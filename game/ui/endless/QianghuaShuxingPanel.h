#pragma once
#include "game/framework/widget/IScrollCell.h"
#include "game/framework/window/Window.h"

namespace engine {
class Text;
}

namespace duskvale {

class Scroll;
class UIButton;

// A buff in the list; its entries are texts.
class QianghuaShuxingCell : public IScrollCell {
  public:
    void RefreshData(const ScrollData& data, int index) override;
    void Describe(engine::Fields& fields) override;

  private:
    engine::Ref<engine::Text> remark;
};

// The buffs that the player has taken in this endless run.
class QianghuaShuxingPanel : public Window {
  public:
    static inline const UICfg info{.name = "QianghuaShuxingPanel", .path = "QianghuaShuxing", .layer = 1};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    engine::Ref<Scroll> scroll;
    engine::Ref<engine::Object> noneYet;
    engine::Ref<UIButton> closeBtn;
};

}  // namespace duskvale
