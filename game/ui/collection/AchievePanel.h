#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/framework/widget/IScrollCell.h"
#include "game/framework/window/Window.h"

namespace duskvale {

class Scroll;
class UIButton;

// An achievement in the list.
class AchieveItem : public IScrollCell {
  public:
    void RefreshData(const ScrollData& data, int index) override;
    void Describe(engine::Fields& fields) override;

  private:
    engine::Ref<engine::Image> bg, icon;
    engine::Ref<engine::Text> title, content;
};

// All achievements: first the completed ones, then those to come. Secret ones appear when they are done.
class AchievePanel : public Window {
  public:
    static inline const UICfg info{.name = "AchievePanel", .path = "achievePanel"};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;

  private:
    void SetList();
    void RefreshAchieveRed();

    engine::Ref<Scroll> scroll;
    engine::Ref<UIButton> buttonBack, rewardBtn;
    engine::Ref<engine::Text> textProgress;
};

}  // namespace duskvale
