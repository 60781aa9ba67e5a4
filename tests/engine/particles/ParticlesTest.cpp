#include <gtest/gtest.h>

#include "engine/draw/DrawList.h"
#include "engine/particles/Particles.h"
#include "engine/scene/Scene.h"

namespace engine {
namespace {

class ParticlesTest : public testing::Test {
  protected:
    ParticlesTest() { object.SetActive(false); }
    void Run(float seconds) {
        for (int i = 0; i < static_cast<int>(seconds * 60 + 0.5f); ++i) scene.Frame(1 / 60.0f);
    }
    // The middle of all that is drawn.
    Vec2 Middle() {
        list.Collect(scene.root());
        Vec2 sum;
        for (const Vertex& vertex : list.vertices) sum += {vertex.x, vertex.y};
        return sum / static_cast<float>(list.vertices.size());
    }
    Scene scene;
    Object& object = scene.root().AddChild("object");
    Particles& particles = object.Add<Particles>();
    DrawList list;
};

TEST_F(ParticlesTest, EmitsItsRateAndBurstsUntilItsEnd) {
    particles.rate = 20;
    particles.burst = 5;
    particles.bursts = 2;
    particles.loop = false;
    particles.life = {10, 10};
    object.SetActive(true);
    scene.Frame(1 / 60.0f);
    EXPECT_EQ(particles.count(), 5);
    Run(3);
    EXPECT_NEAR(particles.count(), 30, 1);
    Run(10);
    EXPECT_FALSE(particles.IsAlive());
}

TEST_F(ParticlesTest, PlaysAnewWhenItsObjectIsTakenFromAPool) {
    particles.rate = 0;
    particles.burst = 3;
    particles.loop = false;
    for (int i = 0; i < 3; ++i) {
        object.SetActive(true);
        Run(0.2f);
        EXPECT_EQ(particles.count(), 3);
        object.SetActive(false);
        EXPECT_EQ(particles.count(), 0);
    }
}

TEST_F(ParticlesTest, NeverHoldsMoreThanItMay) {
    particles.most = 7;
    particles.rate = 1000;
    object.SetActive(true);
    Run(0.5f);
    EXPECT_EQ(particles.count(), 7);
}

TEST_F(ParticlesTest, StayBehindInTheWorldOrMoveWithTheObject) {
    for (bool inWorld : {false, true}) {
        particles.inWorld = inWorld;
        particles.rate = 0;
        particles.burst = 1;
        particles.loop = false;
        particles.life = {5, 5};
        object.SetLocalPosition({100, 0});
        object.SetActive(true);
        Run(0.1f);
        object.SetLocalPosition({0, 0});
        EXPECT_NEAR(Middle().x, inWorld ? 100 : 0, 0.1f);
        object.SetActive(false);
    }
}

}  // namespace
}  // namespace engine
