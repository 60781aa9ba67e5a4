#pragma once
#include "engine/draw/Text.h"
#include "engine/scene/Component.h"

namespace duskvale {

class RoleCard;

// Tells a newcomer in his very first node what he can do now, one thing at a time, and shows him the first drag.
class FirstSteps : public engine::Component {
  public:
    // For the run that has just begun.
    void Begin();

    void Describe(engine::Fields& fields) override;
    void OnCreate() override;
    void OnDisable() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    // The language key of what is worth knowing now, or nothing.
    const char* Advice(const RoleCard& me) const;
    void Say(const char* key);
    void ShowDrag(const RoleCard& me, float seconds);

    engine::Ref<engine::Object> box, finger;
    engine::Ref<engine::Text> text;
    const char* said = nullptr;
    bool isNewcomer = false;
    bool hasStruck = false;
    // Seconds into the drag that is shown.
    float dragTime = 0;
};

}  // namespace duskvale
