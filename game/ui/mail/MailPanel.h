#pragma once
#include "game/framework/widget/IScrollCell.h"
#include "game/framework/window/Window.h"

namespace engine {
class Text;
}

namespace duskvale {

class Scroll;
class UIButton;

// A letter in the list. A tap opens it.
class MailItemCell : public IScrollCell {
  public:
    void RefreshData(const ScrollData& data, int index) override;

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    void Open();

    engine::Ref<engine::Text> titleText, dateText, extendTime;
    engine::Ref<engine::Image> type;
    engine::Ref<engine::Object> group, read;  // what pales, and the mark once it is read
};

// The player's letters.
class MailPanel : public Window {
  public:
    static inline const UICfg info{.name = "MailPanel",
                                   .path = "mailPanel",
                                   .layer = 2,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale,
                                   .resConfigs = Atlases({"mail_atlas", "shouji_atlas", "day_atlas"})};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    void Show();

    engine::Ref<UIButton> delAll, rewardAll, closeBtn;
    engine::Ref<engine::Object> noMailBox;
    engine::Ref<Scroll> scroll;
};

}  // namespace duskvale
