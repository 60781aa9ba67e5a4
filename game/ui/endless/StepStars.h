#pragma once
#include "engine/draw/Image.h"
#include "engine/scene/Component.h"
#include "engine/scene/Object.h"

namespace duskvale {

class EndLessMapData;

// The bar that leads an endless run to its three stars.
class StepStars : public engine::Component {
  public:
    void Refresh(const EndLessMapData& run);
    // Where the star of that number stands on the canvas.
    engine::Vec2 PlaceOf(int star) const;

    void Describe(engine::Fields& fields) override;

  private:
    engine::Ref<engine::Object> stepProgress, stepStarts, stepProgressDot;
};

}  // namespace duskvale
