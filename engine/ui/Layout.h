#pragma once
#include "engine/base/Geometry.h"
#include "engine/scene/Component.h"

namespace engine {

// Sizes and places things by what they contain. Runs every frame while active, and at once through Relayout().
class Arranger : public Component {
  public:
    virtual void Arrange() = 0;

    void OnEnable() override { Arrange(); }
    bool WantsFrames() const override { return true; }
    void OnLateFrame(float seconds) override;
};

// Puts its active children in a row, a column or a grid, in their order. What hangs on stretched anchors is left alone:
// backgrounds and frames.
class Layout : public Arranger {
  public:
    enum class Flow { Row, Column, Grid };

    Flow flow = Flow::Column;
    Vec2 spacing;                                    // may be below 0: things overlap
    float left = 0, bottom = 0, right = 0, top = 0;  // kept free at the edges
    Vec2 align{0, 1};                                // where the children stand in a larger object, (0,0) lower left
    // Grids: the size of every child, and how many stand in a line (0: as many as fit).
    Vec2 cell{100, 100};
    int columns = 0;
    // Rows and columns: the children fill the object across the flow.
    bool stretch = false;
    // The object takes the size of its children.
    bool fitWidth = false, fitHeight = false;

    void Describe(Fields& fields) override;
    void Arrange() override;
};

// Gives the object the size that the text beside it needs.
class FitText : public Arranger {
  public:
    bool width = false, height = true;
    float mostWidth = 0;  // wraps beyond it; 0: never
    Vec2 margin;          // added on both sides together

    void Describe(Fields& fields) override;
    void Arrange() override;
};

// Brings everything at and below the object to its place now, for code that goes on with its size.
void Relayout(Object& object);

}  // namespace engine
