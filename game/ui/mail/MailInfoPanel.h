#pragma once
#include <memory>
#include <string>
#include <vector>

#include "game/framework/window/Window.h"

namespace engine {
class ScrollView;
class Text;
}  // namespace engine

namespace duskvale {

class MailInfo;
class RewardItem;
class UIButton;
struct DateTime;

// One letter, with what came with it.
class MailInfoPanel : public Window {
  public:
    static inline const UICfg info{.name = "MailInfoPanel",
                                   .path = "mailInfoPanel",
                                   .layer = 3,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale};

    // "2000-01-31 08:05"
    static std::string DateText(const DateTime& time);

    void OpenSuccess(std::shared_ptr<MailInfo> mail);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    void Refresh();
    void Reward();
    void Del();

    std::shared_ptr<MailInfo> _data;
    engine::Ref<UIButton> closeBtn, rewardBtn, delBtn;
    engine::Ref<engine::Text> titleText, contentText, timeText;
    engine::Ref<engine::ScrollView> letter;  // holds the content
    engine::Ref<engine::Object> fujian, rewarded;
    std::vector<RewardItem*> items;  // live as long as this
};

}  // namespace duskvale
