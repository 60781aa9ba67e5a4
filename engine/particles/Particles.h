#pragma once
#include <cstdint>
#include <vector>

#include "engine/draw/Graphic.h"
#include "engine/particles/Curve.h"

namespace engine {

// One system of particles: sparks, dust, embers, mist. An effect is a template with one or more of them on its
// children ("main", "Glow"). It plays whenever its object becomes active, so that a pooled effect starts anew.
//
// All members may be changed while it plays; particles that live already keep what they drew at their birth.
// Angles are in degrees, counter-clockwise, 0 to the right.
class Particles : public Graphic {
  public:
    enum class Shape {
        Point,
        Circle,   // particles fly away from its middle
        Ring,     // the same, from its edge
        Box,      // fills `shapeSize`
        Outline,  // the edge of that box
        Sprite,   // wherever `shapeSprite` covers, stretched over `shapeSize`
    };

    SpritePtr sprite;
    int most = 100;         // particles at a time
    bool additive = false;  // adds light instead of covering

    // --- Emission.
    float rate = 10;     // a second
    int burst = 0;       // at once, at the start of each round
    int bursts = 1;      // how many of those, spread evenly over the round
    float duration = 1;  // of one round of emission
    bool loop = true;    // round after round
    float delay = 0;     // before the first
    float prewarm = 0;   // seconds that it seems to have run for already when it starts
    Shape shape = Shape::Point;
    Vec2 shapeSize;  // width and height; a circle's are its diameters
    SpritePtr shapeSprite;

    // --- At birth.
    Color startColor;  // with `color`, which also tints those that live already
    Range life{1, 1};  // seconds
    Range size{16, 16};
    Range speed;
    float direction = 90;  // where they fly, for all shapes but circles and rings
    float spread = 0;      // they stray from it by up to half of this
    Range rotation;

    // --- Over life.
    Range spin;        // degrees a second
    Vec2 gravity;      // units a second, each second
    float drag = 0;    // the part of the speed that is lost in a second
    float wander = 0;  // drifts about by as many units
    Curve<float> sizeOverLife, alphaOverLife;
    Curve<Color> colorOverLife;
    float trail = 0;       // draws each particle as long as the way that it flies in these seconds
    bool inWorld = false;  // what is born stays behind when the object moves

    void Play();  // from the start, without what still lives
    void Stop();  // emits no more; what lives lives on
    bool IsAlive() const { return emitting_ || !living_.empty(); }
    int count() const { return static_cast<int>(living_.size()); }

    void Describe(Fields& fields) override;
    void OnEnable() override { Play(); }
    void OnDisable() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;
    void Draw(DrawList& list) override;
    bool ContainsWorld(Vec2) const override { return false; }

  private:
    struct Particle {
        Vec2 position, velocity;
        float age, life, size, rotation, spin, phase;
        Color color;
    };
    void Emit(float seconds);
    void Bear(float age);
    Vec2 ShapePoint(Vec2& outwards);
    void Live(Particle& particle, float seconds) const;
    float Random();  // from 0 to 1; apart from the draws that decide play

    std::vector<Particle> living_;
    bool emitting_ = false;
    float time_ = 0;  // since the start of the round, below 0 during the delay
    float owed_ = 0;  // parts of a particle that the rate has not given yet
    int burstsDone_ = 0;
    uint32_t seed_ = 0;
};

}  // namespace engine
