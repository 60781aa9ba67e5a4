#pragma once
#include <string>

#include "engine/base/Geometry.h"
#include "engine/input/Input.h"
#include "engine/scene/Component.h"

namespace duskvale {

class RunPreview;

// What a card of the preview shows.
struct PreviewFace {
    const char* kind;  // of its background: "monster" for the sprite "cardbg_monster"
    const char* picture;
    int value = 0;  // 0: no badge
    const char* gem = "cardbg_monster_1";
    const char* tag = nullptr;
    int stars = 0;
    engine::Color glow = {0, 0, 0, 0};
    const char* effect = nullptr;
};

// A card of the preview, on the board or in the hand.
class PreviewCard : public engine::Component, public engine::TouchTarget {
  public:
    PreviewCard(RunPreview& run, const PreviewFace& face) : run_(run), face_(face) {}

    int place = -1;  // on the board; -1: in the hand
    bool busy = false;
    engine::Vec2 home;  // where it lies while nobody holds it
    float homeRotation = 0;

    const PreviewFace& face() const { return face_; }
    int value() const { return value_; }
    void SetValue(int value, bool pop);
    void GoHome(float seconds);

    void OnCreate() override;
    void OnPointerDown(const engine::Pointer&) override;
    void OnPointerUp(const engine::Pointer&) override;
    void OnPointerClick(const engine::Pointer&) override;
    bool TakesDrag(engine::Vec2) const override { return !busy; }
    void OnPointerDrag(const engine::Pointer& pointer) override;
    void OnDragEnd(const engine::Pointer& pointer) override;

  private:
    void ShowFace();
    void Breathe();

    RunPreview& run_;
    PreviewFace face_;
    int value_ = 0;
    bool dragged_ = false;
};

}  // namespace duskvale
