#pragma once
#include "engine/draw/Sprite.h"
#include "engine/scene/Component.h"

namespace engine {

// Everything below its object is seen only inside the object's rectangle, or, with a sprite, only as far as the
// sprite covers (softly, as its edge is). A graphic's `maskMode` may turn that round or ignore it.
class Mask : public Component {
  public:
    SpritePtr sprite;
    // Also cuts graphics anywhere else whose material asks for it ("_StencilComp" is 3).
    bool forEffects = false;
    // How far the visible part lies within the rectangle: bars and gauges move these.
    float left = 0, bottom = 0, right = 0, top = 0;

    void Describe(Fields& fields) override;
    void AddTo(DrawList& list) override;
    void OnEnable() override;
    void OnDisable() override;
    Rect Window() const;  // in the object's own space
    bool ContainsWorld(Vec2 point) const;
    // The one in charge of effects now, or none.
    static const Mask* ForEffects();
};

}  // namespace engine
