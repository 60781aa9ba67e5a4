#pragma once
#include "engine/base/Geometry.h"
#include "engine/draw/Material.h"
#include "engine/scene/Component.h"

namespace engine {

class DrawList;

// The base of everything that can be seen: pictures, text, particles, belts. It fills a draw list with quads or
// triangles. The list sorts them by the objects' world order, then tree order; the renderer batches and draws.
class Graphic : public Component {
  public:
    Color color;
    MaterialPtr material;  // none: the plain sprite shader
    // Takes the pointer from what lies behind it, and gives it to the touch targets on its object or above.
    bool touchTarget = false;
    // What masks above this graphic do to it.
    enum class MaskMode { Inside, Outside, Ignore };
    MaskMode maskMode = MaskMode::Inside;

    void Describe(Fields& fields) override;
    // `list` already knows this object's transform, alpha, order, clip and material.
    virtual void Draw(DrawList& list) = 0;
    virtual bool ContainsWorld(Vec2 point) const;  // the object's rectangle, where not overridden

    void AddTo(DrawList& list) override;
};

}  // namespace engine
