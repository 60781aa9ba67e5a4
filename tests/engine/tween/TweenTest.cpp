/*
 * Tests tweens by stepping a Tweens object by hand, mostly in frames of a sixtieth of a second,
 * and then reading what they changed, so no real time has to pass. Each test gets a fresh scene
 * with one object in it. The cases go from the easing curves and exact end times to callbacks that
 * change the running tweens, targets that vanish, shakes, paths and material values.
 */
#include <gtest/gtest.h>

#include "engine/draw/Graphic.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"

namespace engine {
namespace {

// The barest Graphic that can be added to an object, there to carry a material.
struct Dot : Graphic {
    void Draw(DrawList&) override {}
};

class TweenTest : public testing::Test {
  protected:
    void Run(float seconds) {
        // Adding 0.5 rounds to the nearest count of frames, so a product that falls just short of
        // 18 still gives 18 frames and not 17.
        for (int i = 0; i < static_cast<int>(seconds * 60 + 0.5f); ++i) tweens.Frame(1 / 60.0f);
    }
    // The order matters: object is taken from scene, and tweens, declared last, is destroyed
    // before the scene whose object it changes.
    Scene scene;
    Object& object = scene.root().AddChild("object");
    Tweens tweens;
};

TEST_F(TweenTest, EveryEaseLeadsFromZeroToOneWithoutJumps) {
    for (int i = 0; i < static_cast<int>(Ease::Count); ++i) {
        auto ease = static_cast<Ease>(i);
        EXPECT_EQ(Apply(ease, 0), 0);
        EXPECT_EQ(Apply(ease, 1), 1);
        // A step of 0.001 may change the value by less than 0.05, so slopes up to about 50 pass
        // and a real jump fails.
        for (float t = 0; t < 1; t += 0.001f)
            ASSERT_LT(std::abs(Apply(ease, t + 0.001f) - Apply(ease, t)), 0.05f) << i << " at " << t;
    }
    // Half way, InCubic gives 0.5 * 0.5 * 0.5 = 0.125 and OutQuad 1 - 0.5 * 0.5 = 0.75, while
    // OutBack has to overshoot its end.
    EXPECT_FLOAT_EQ(Apply(Ease::InCubic, 0.5f), 0.125f);
    EXPECT_FLOAT_EQ(Apply(Ease::OutQuad, 0.5f), 0.75f);
    EXPECT_GT(Apply(Ease::OutBack, 0.6f), 1.05f);
}

TEST_F(TweenTest, EndsOnTheVeryFrameThatItsSecondsAsk) {
    int ended = 0;
    tweens.Move(object, {60, 30}, 1).SetEase(Ease::Linear).SetDelay(0.5f).OnEnd([&] { ++ended; });
    Run(1);
    EXPECT_NEAR(object.localPosition().x, 30, 0.01f);
    // One long frame brings the total to 1.5 seconds less a sixtieth, one frame short of delay
    // plus duration, so the end must not be told yet.
    tweens.Frame(0.5f - 1 / 60.0f);
    EXPECT_EQ(ended, 0);
    tweens.Frame(1 / 60.0f);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(object.localPosition(), (Vec2{60, 30}));
    EXPECT_EQ(tweens.running(), 0);
}

TEST_F(TweenTest, MovesEachAxisByItself) {
    tweens.MoveX(object, 100, 1).SetEase(Ease::Linear);
    tweens.MoveY(object, 10, 0.5f).SetEase(Ease::Linear);
    Run(0.5f);
    EXPECT_NEAR(object.localPosition().x, 50, 0.01f);
    EXPECT_NEAR(object.localPosition().y, 10, 0.01f);
}

TEST_F(TweenTest, KillStopsAndFinishJumpsToTheEnd) {
    int ended = 0;
    Tween killed = tweens.Scale(object, 3, 1).SetEase(Ease::Linear).OnEnd([&] { ++ended; });
    Run(0.5f);
    killed.Kill();
    Run(1);
    // Half of the way from 1 to 3; Kill leaves the scale where it was and does not call OnEnd.
    EXPECT_NEAR(object.scale().x, 2, 0.01f);
    EXPECT_EQ(ended, 0);

    Tween finished = tweens.Rotate(object, 720, 1).OnEnd([&] { ++ended; });
    finished.Finish();
    // A second Finish must do nothing, or ended would become 2.
    finished.Finish();
    EXPECT_FLOAT_EQ(object.rotation(), 720);
    EXPECT_EQ(ended, 1);
}

TEST_F(TweenTest, PingPongRunsEndWhereTheLastOneLeads) {
    // Four runs there and back take alpha from 1 to 0, to 1, to 0 and to 1, so an even count ends
    // where it began.
    tweens.Fade(object, 0, 1).SetLoops(4, true);
    Run(1);
    EXPECT_NEAR(object.alpha(), 0, 0.01f);
    Run(3);
    EXPECT_FLOAT_EQ(object.alpha(), 1);
    EXPECT_EQ(tweens.running(), 0);
}

TEST_F(TweenTest, CallbacksMayStartAndStopTweens) {
    int steps = 0;
    // self is captured by reference because it gets its tween only when Run returns; by the third
    // step it is set. Killing a tween from its own callback must keep a fourth step from coming.
    Tween self = tweens.Run(object, 1, [&](float) {
        if (++steps == 3) self.Kill();
    });
    bool second = false;
    tweens.Run(object, 0.1f, [](float) {}).OnEnd([&] {
        // The callback starts and stops tweens in the middle of a frame, so whatever holds them
        // has to stand being changed while it is walked. Stop reaches just those that exist by
        // then: the one started after it must still run to its end.
        for (int i = 0; i < 100; ++i) tweens.Run(object, 0.1f, [](float) {});
        tweens.Stop(object);
        tweens.Run(object, 0.1f, [](float) {}).OnEnd([&] { second = true; });
    });
    Run(1);
    EXPECT_EQ(steps, 3);
    EXPECT_TRUE(second);
}

TEST_F(TweenTest, EndsSilentlyWithItsTarget) {
    bool ended = false;
    Tween tween = tweens.Move(object, {1, 1}, 0.1f).OnEnd([&] { ended = true; });
    // The paused fade checks that tweens which are not advancing go with their target too.
    tweens.Fade(object, 0, 1).Pause();
    object.Destroy();
    EXPECT_FALSE(tween.IsRunning());
    tween.Finish();
    Run(1);
    EXPECT_FALSE(ended);
    EXPECT_EQ(tweens.running(), 0);
}

TEST_F(TweenTest, ShakesPutTheirTargetBack) {
    object.SetLocalPosition({5, 7});
    float farthest = 0;
    Tween endless = tweens.ShakePosition(object, 1, {10, 10}).SetLoops(-1);
    Run(0.3f);
    tweens.ShakePosition(object, 0.5f, {20, 20});  // over the first one
    // For half a second both shakes overlap, then the endless one goes on alone; the distance is
    // taken from the resting place {5, 7}.
    for (int i = 0; i < 60; ++i) {
        tweens.Frame(1 / 60.0f);
        farthest = std::max(farthest, (object.localPosition() - Vec2{5, 7}).Length());
    }
    EXPECT_GT(farthest, 5);
    EXPECT_LT(farthest, 21);
    endless.Kill();
    // Killing a shake takes its offset away again, unlike a killed scale, which stays half way.
    EXPECT_NEAR(object.localPosition().x, 5, 1e-3f);
    EXPECT_NEAR(object.localPosition().y, 7, 1e-3f);

    tweens.ShakePosition(object, 0.4f, {10, 10});
    // Shake and move work on the same position, and the shake must neither hold the object back
    // nor leave an offset at the end.
    tweens.Move(object, {50, 50}, 0.2f);
    Run(1);
    EXPECT_NEAR(object.localPosition().x, 50, 1e-3f);
}

TEST_F(TweenTest, FollowsPointsAtOneSpeed) {
    tweens.MoveAlong(object, {{30, 0}, {30, 10}}, 1).SetEase(Ease::Linear);
    // The path is 30 + 10 = 40 long, so 0.75 of the time covers 30 and ends exactly at the corner.
    Run(0.75f);
    EXPECT_NEAR(object.localPosition().x, 30, 0.01f);
    EXPECT_NEAR(object.localPosition().y, 0, 0.01f);
}

TEST_F(TweenTest, TurnsByTheShortestWayWhenAsked) {
    object.SetRotation(350);
    tweens.Rotate(object, 10, 1, true).SetEase(Ease::Linear);
    Run(0.5f);
    // From 350 to 10 the short way is 20 degrees upwards, to 370, so half way is 360 and not 180.
    EXPECT_NEAR(object.rotation(), 360, 0.01f);
}

TEST_F(TweenTest, ChangesAValueOfAMaterialAndStopsByIt) {
    auto& dot = object.Add<Dot>();
    dot.material = std::make_shared<Material>();
    // Nothing has set "burnt" before, so it starts from 0 and stands at 0.5 after half a second.
    tweens.MaterialValue(dot, "burnt", 1, 1).SetEase(Ease::Linear);
    Run(0.5f);
    EXPECT_NEAR(std::get<float>(dot.material->values.at("burnt")), 0.5f, 0.01f);
    tweens.Stop(*dot.material, true);
    EXPECT_FLOAT_EQ(std::get<float>(dot.material->values.at("burnt")), 1);

    tweens.MaterialValue(dot.material, "burnt", 0, 1);
    // This drops the last reference the test holds. The tween must not keep the material alive,
    // but end with it.
    dot.material = nullptr;
    tweens.Frame(1 / 60.0f);
    EXPECT_EQ(tweens.running(), 0);
}

}  // namespace
}  // namespace engine
