#pragma once
#include "engine/scene/Component.h"

namespace duskvale {

// The dark that some monsters bring over the board, with a circle of light around the local role.
class Darkness : public engine::Component {
  public:
    // The board has changed, or the role's torch or tags have.
    void Refresh();
    void End();

    void Describe(engine::Fields& fields) override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float /*seconds*/) override { FollowRole(); }

  private:
    void FollowRole();

    engine::Ref<engine::Object> circle;
    bool isDark = false;
    int currentDarknessLayer = -1;
};

}  // namespace duskvale
