#pragma once
#include "engine/draw/Text.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/Window.h"

namespace duskvale {

// The goals of the daily challenge that is played.
class TaskCheckPanel : public Window {
  public:
    static inline const UICfg info{
        .name = "TaskCheckPanel", .path = "taskCheckPanel", .layer = 1, .resConfigs = Atlases({"crystal_atlas"})};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    engine::Ref<UIButton> closeButton;
    engine::Ref<engine::Text> textTaskName, textTaskDetails;
};

}  // namespace duskvale
