#pragma once
#include <string>
#include <vector>

#include "engine/draw/Material.h"
#include "engine/input/Input.h"
#include "engine/scene/Component.h"
#include "game/framework/base/Callback.h"
#include "game/framework/sound/SoundConfig.h"

namespace engine {
class Image;
}

namespace duskvale {

// The click component of every screen. It shrinks a little while pressed, clicks at most once an interval, forgets the
// press when the finger strays, and may answer to a long touch instead. Touches reach it through the graphics on its
// object and below that take them.
//
// What a click has just brought or uncovered does not answer to the same finger for a moment: an impatient second tap
// was meant for what was there before, and must not buy anything.
class UIButton : public engine::Component, public engine::TouchTarget {
  public:
    using Handler = BasicCallback<UIButton&>;

    bool useScale = true;  // shrinks while pressed
    SoundConfig::UI sound{};
    bool playSound = true;
    int clickIntervalMs = 200;           // least time between two clicks
    engine::Ref<engine::Object> hasNew;  // the marker of something new
    float _dragDistance = 60;            // pixels that the finger may stray
    // The back key taps it. It also answers to a finger that closes one thing after another, unless nobody can return
    // to what it closes.
    bool leadsBack = false, closesForGood = false;
    bool isLongTouch = false;
    float longTouchTime = 0.6f;  // seconds

    Handler onPointerDown, onPointerUp;
    Handler OnLongTouch;                       // once, when the touch was long enough; there is no click then
    BasicCallback<float> OnLongTouchProgress;  // from 0 to 1

    // Handlers add up, in this order.
    void SetClick(Handler handler);
    // Before all others, which may close what the handler belongs to.
    void SetFirstClick(Handler handler);
    void RemoveClick(const Handler& handler);
    void ClearClick() { onClick.clear(); }
    void SetTouch(Handler onDown, Handler onUp);

    // As a finger would, without the press. Nothing where it does not show.
    void Tap();
    // What it has changed wants to be seen first: the time until the next click begins anew.
    void Rest();

    virtual bool Disable() const { return disable; }
    virtual void Disable(bool value);
    // Disabled for a reason, which a tap tells. Without one it works.
    void DisableFor(std::string reason);
    void SetGray();
    void ResetColor();
    void SetNew(bool on);
    engine::Image* image() const;

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;
    void OnEnable() override;
    void OnDisable() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;
    void OnPointerDown(const engine::Pointer& pointer) override;
    void OnPointerUp(const engine::Pointer& pointer) override;
    void OnPointerClick(const engine::Pointer& pointer) override;

  protected:
    bool disable = false;

  private:
    void PressDown();
    void PressUp();
    void CancelPress();
    void CallClick();
    // The press was meant for what a click has just replaced at this place.
    bool IsBlind(engine::Vec2 place) const;

    std::vector<Handler> onClick;
    std::string whyDisabled;
    engine::MaterialPtr mGray;
    bool _isMouseDown = false;
    bool isScaled = false;
    bool isCancelled = false;      // no click, even if the finger comes back
    bool isCallLongTouch = false;  // the press has become a long touch: no click
    engine::Vec2 _touchPoint;      // pixels
    double touchTime = 0;          // seconds of the engine, as are the next
    double lastClickTime = -1e9;
    double shownAt = 0;
};

}  // namespace duskvale
