#pragma once
#include <string>

#include "engine/draw/Graphic.h"

namespace engine {

// Shows a sprite in its object's rectangle: a card's picture, a panel, a button, a bar.
class Image : public Graphic {
  public:
    enum class Mode {
        Stretched,
        Sliced,  // borders keep their size
        Tiled,
        FilledHorizontal,  // from the left, as far as `fill` says
        FilledVertical,    // from the bottom
        FilledRadial,      // clockwise from the top
    };

    SpritePtr sprite;  // none: a plain rectangle of the colour
    Mode mode = Mode::Stretched;
    float fill = 1;
    bool keepAspect = false;
    // A finger only touches a stretched picture where it is at least so opaque. 0: its whole rectangle.
    float touchAlpha = 0;

    // Gives the object the sprite's natural size.
    void SetNativeSize();
    void Describe(Fields& fields) override;
    void Draw(DrawList& list) override;
    bool ContainsWorld(Vec2 point) const override;

  private:
    Rect Area(const Sprite& shown) const;  // that the picture takes of the object's rectangle
};

}  // namespace engine
