#pragma once
#include <vector>

#include "engine/draw/Graphic.h"

namespace engine {

// A band along a line of points: aiming lines, chains, lightning. The sprite lies along it once, or again and again.
class Belt : public Graphic {
  public:
    std::vector<Vec2> points;  // in the object's own space
    // When both are set, the belt runs between these two objects instead.
    Ref<Object> from, to;
    SpritePtr sprite;
    float width = 12;
    float tile = 0;    // length of one repetition of the sprite; 0: once over the whole length
    float scroll = 0;  // moves the repetitions along, in canvas units a second
    // Lightning: how far it strays from the straight line, and how often a second it finds a new way.
    float jitter = 0;
    float jitterRate = 18;

    void Describe(Fields& fields) override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;
    void Draw(DrawList& list) override;
    bool ContainsWorld(Vec2) const override { return false; }

  private:
    float time_ = 0;
    std::vector<Vec2> path_;  // as drawn; kept for its memory
};

}  // namespace engine
