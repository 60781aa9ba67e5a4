#pragma once
#include "engine/tween/Tween.h"
#include "game/framework/widget/UIButton.h"

namespace engine {
class Graphic;
}

namespace duskvale {

class SpriteGroup;

// Small helpers that screens and board share.
class Extends {
  public:
    // The one way in which things of the scene change parent, so that sprite groups keep their members.
    static void SetParentInSpriteGroup(engine::Object& object, engine::Object& parent, bool keepWorldPosition = false);

    // The picture, text or digits of an object; none for particles and belts, which keep their own look.
    static engine::Graphic* SpriteOf(const engine::Object& object);

    // Adds a handler to the object's button, which is added when there is none: then it shrinks while pressed only with
    // `useScale`. The form with three arguments also sets that on a button that is there.
    static UIButton& AddClick(engine::Object& object, UIButton::Handler handler, bool useScale);
    static UIButton& AddClick(engine::Object& object, UIButton::Handler handler);
    static void RemoveClick(engine::Object& object, const UIButton::Handler& handler);

    // An order of its own, above or below all that has another. Without `touchEvents` it lets touches through, unless
    // it had an order already and took them.
    static void SetLayer(engine::Object& object, int sortingOrder, bool touchEvents);
    static void RemoveLayer(engine::Object& object);

    static engine::Tween DOFade(SpriteGroup& group, float alpha, float seconds);
};

}  // namespace duskvale
