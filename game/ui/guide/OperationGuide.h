#pragma once
#include "engine/anim/Animator.h"
#include "engine/base/Geometry.h"
#include "engine/scene/Component.h"

namespace duskvale {

// Shows, over the hand, how a card of it is played.
class OperationGuide : public engine::Component {
  public:
    // The first goes over into a hand that plays a card, again and again; the other is for a card that is held.
    enum GuideAnimationName { ShowFocus, Slip };

    // Over the middle of the hand, in the panel's own space.
    static OperationGuide* Make(engine::Object& panel, engine::Vec2 place);

    void SetHandCardGuide(GuideAnimationName name);
    void Stop();

  private:
    int shown = -1;
};

}  // namespace duskvale
