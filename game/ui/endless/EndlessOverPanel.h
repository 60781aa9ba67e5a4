#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/ui/run/ResultWindow.h"

namespace duskvale {

// The end of an endless run: how far it went, and whether that is a new record.
class EndlessOverPanel : public ResultWindow {
  public:
    static inline const UICfg info{.name = "eop", .path = "endlessOverPanel", .layer = 3};

    EndlessOverPanel() : ResultWindow(15, "结算中...") {}
    void Describe(engine::Fields& fields) override;
    void OnOpen() override;

  private:
    bool CanLeave() const override;
    void ShowBreakMaxEffect();

    engine::Ref<engine::Image> avatar;
    engine::Ref<engine::Text> floorText, maxText, stepText, continueTips;
    engine::Ref<engine::Object> breakImg;
    bool _isMax = false;
};

}  // namespace duskvale
