#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/ui/run/ResultWindow.h"

namespace duskvale {

// A run has been won.
class SettlementWindow : public ResultWindow {
  public:
    static inline const UICfg info{.name = "SettlmentWindow", .path = "SettlementWindow", .layer = 1};

    void Describe(engine::Fields& fields) override;
    void OnOpen() override;

  private:
    bool CanLeave() const override { return _canTouch; }

    engine::Ref<engine::Text> stepText, expText, titleText, hint;
    engine::Ref<engine::Image> avatar;
    engine::Ref<engine::Object> rays, panel, exp;
    bool _canTouch = false;
};

}  // namespace duskvale
