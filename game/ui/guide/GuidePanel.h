#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/draw/Text.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/Window.h"
#include "game/ui/guide/GuideAnchors.h"

namespace duskvale {

class GuideManager;

// Dims the screen and lifts out of it what a guide speaks of. A tap goes on, or only one on the right thing.
class GuidePanel : public Window {
  public:
    static inline const UICfg info{.name = "GuidePanel", .path = "guidePanel", .layer = 4};

    // Shows the guide's step.
    static void Open(const std::shared_ptr<GuideManager>& guide);
    static void Close();

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnClosed() override;

  private:
    struct Lifted {
        GuideAnchor anchor;
        std::optional<int> order;
        bool touchable = true;
    };

    void Refresh();
    void Lift(const GuideAnchor& anchor, bool takesTaps);
    void PutBack();
    void OnClickBg();
    void Next();
    UIButton::Handler OnTouchTarget();

    engine::Ref<engine::Text> continueText;
    engine::Ref<UIButton> continueBtn;
    std::weak_ptr<GuideManager> gm;
    std::vector<Lifted> parents;
    // What must be tapped, if not just anything.
    GuideAnchor target;
    engine::Ref<UIButton> targetButton;
};

}  // namespace duskvale
