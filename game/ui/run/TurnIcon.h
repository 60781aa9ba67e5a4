#pragma once
#include "engine/draw/Image.h"
#include "engine/scene/Component.h"
#include "game/framework/base/Callback.h"

namespace duskvale {

// Announces whose turn begins in a match, and goes by itself.
class TurnIcon : public engine::Component {
  public:
    void Show(bool mine);
    void Hide();

    void Describe(engine::Fields& fields) override;

  private:
    engine::Ref<engine::Image> image;
    // The banner that is shown; an earlier one's end does not end it.
    Lifetime shown;
};

}  // namespace duskvale
