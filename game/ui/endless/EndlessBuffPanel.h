#pragma once
#include <array>

#include "game/framework/base/Callback.h"
#include "game/framework/window/Window.h"
#include "game/rules/modes/EndlessBuffLogic.h"

namespace engine {
class Particles;
class Text;
}  // namespace engine

namespace duskvale {

class UIButton;

// One of the buffs that the player may take.
class EndlessBuffItem : public engine::Component {
  public:
    void SetData(const EndlessBuffVo& offer);
    // The choice lights up for a moment.
    CountDown ShowSelected();
    UIButton& button() const;

    void Describe(engine::Fields& fields) override;

  private:
    engine::Ref<engine::Text> title, remark;
    engine::Ref<engine::Image> icon, border, effect;
    engine::Ref<engine::Particles> sparks;
};

// An endless run offers buffs for the rest of the run: the player takes one, and may first ask for others in return for
// an advertisement.
class EndlessBuffPanel : public Window {
  public:
    static inline const UICfg info{
        .name = "endlessBuffPanel", .path = "endlessBuffPanel", .layer = 1, .openMovie = WindowOpenMovie::Scale};

    // The token ends with the choice.
    static CountDown Open();

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;

  private:
    void Refresh();
    void DoRefresh();
    void OnClickRefresh();
    void ClickBuff(std::size_t place);
    void Leave();

    std::array<engine::Ref<EndlessBuffItem>, 4> buffItems;
    engine::Ref<engine::Object> itemListBox;
    engine::Ref<UIButton> refreshButton;
    EndlessBuffLogic::Offers _buffVos;
    int draws = 0;
    CountDown cd;
    bool _touchEnable = false;
    bool _canRefresh = false;
    // Of this opening.
    Lifetime opening;
};

}  // namespace duskvale
