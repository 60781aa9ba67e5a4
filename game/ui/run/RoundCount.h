#pragma once
#include "engine/draw/Text.h"
#include "engine/scene/Component.h"

namespace duskvale {

// Counts the rounds of a match, and warns before the last ones: then the healthier player wins.
class RoundCount : public engine::Component {
  public:
    void Describe(engine::Fields& fields) override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void Show(int round, int most);

    engine::Ref<engine::Text> text;
    // 0 outside of matches.
    int shown = 0;
};

}  // namespace duskvale
