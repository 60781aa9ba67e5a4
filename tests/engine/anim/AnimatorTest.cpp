/*
 * Drives an Animator through a real scene in steps of a sixtieth of a second. The fixture reads
 * the states from JSON, plays them by name or lets them follow each other, and collects the fired
 * events in one text. The tests look at the moved objects, at the order of events, and at the
 * callback that closes each play.
 */
#include <gtest/gtest.h>

#include "engine/anim/Animator.h"
#include "engine/assets/Fields.h"
#include "engine/base/Json.h"
#include "engine/scene/Scene.h"

namespace engine {
namespace {

class AnimatorTest : public testing::Test {
  protected:
    AnimatorTest() {
        animator.onEvent = [this](const std::string& operation, int argument) {
            heard += operation + std::to_string(argument) + " ";
        };
    }
    // Returns the first problem found, or an empty text if the description is good.
    std::string Read(const char* json) {
        const Json members = Json::parse(json);
        Fields fields(object, members, nullptr);
        animator.Describe(fields);
        auto problems = fields.Problems();
        // The animator was added to an active object before it had any states. Switching the
        // object off and on lets it begin anew, now with its "start" state, if there is one.
        object.SetActive(false);
        object.SetActive(true);
        return problems.empty() ? "" : problems[0].text;
    }
    void Run(float seconds) {
        // Adding a half rounds to the nearest frame, so that 1 / 60.0f gives one frame and not
        // none.
        for (int i = 0; i < static_cast<int>(seconds * 60 + 0.5f); ++i) scene.Frame(1 / 60.0f);
    }
    Scene scene;
    Object& object = scene.root().AddChild("object");
    Object& part = object.AddChild("part");
    Animator& animator = object.Add<Animator>();
    std::string heard;
};

TEST_F(AnimatorTest, MovesItsPartsFromKeyToKey) {
    ASSERT_EQ(Read(R"({"states": {"in": {"tracks": {
        "part.position": [[0, [0, 0]], [0.5, [100, 50]], [1, [100, 0]]],
        "part.active": [[0, false], [0.25, true]],
        ".alpha": [[0, 0], [1, 1, "InQuad"]]}}}})"),
              "");
    bool done = false;
    animator.Play("in", [&] { done = true; });
    // The first keys apply with Play itself, before any frame has run.
    EXPECT_FALSE(part.activeSelf());
    Run(0.25f);
    EXPECT_NEAR(part.localPosition().x, 50, 0.1f);
    Run(0.25f);
    EXPECT_TRUE(part.activeSelf());
    // Halfway through, InQuad gives 0.5 * 0.5 = 0.25.
    EXPECT_NEAR(object.alpha(), 0.25f, 0.01f);
    EXPECT_FALSE(done);
    Run(0.5f);
    EXPECT_TRUE(done);
    EXPECT_EQ(part.localPosition(), (Vec2{100, 0}));
}

TEST_F(AnimatorTest, FiresEveryEventItCrossesHoweverFast) {
    ASSERT_EQ(Read(R"({"start": "wait", "states": {
        "wait": {"next": [{"to": "one", "if": {"step": 1}}]},
        "one": {"length": 20, "events": [[1, "a", 1], [1, "b", 2], [20, "StepCompleted", 1]],
                "next": [{"to": "two", "atEnd": true}]},
        "two": {"length": 20, "events": [[5, "c"], [20, "StepCompleted", 2]]}}})"),
              "");
    Run(1);
    EXPECT_EQ(heard, "");
    animator.SetParameter("step", 1);
    animator.speed = 9999;
    // One frame now lasts 9999 / 60, or about 167 seconds, which is enough for both states of 20
    // seconds. The time left over from one state has to carry on into the next, and no event on
    // the way may be lost.
    Run(1 / 60.0f);
    EXPECT_EQ(heard, "a1 b2 StepCompleted1 c0 StepCompleted2 ");
    EXPECT_EQ(animator.state(), "two");
    EXPECT_FALSE(animator.IsPlaying());
}

TEST_F(AnimatorTest, EventsMaySlowStopAndHideIt) {
    ASSERT_EQ(Read(R"({"states": {"in": {"length": 9, "events": [[1, "a"], [2, "b"], [3, "c"]]}}})"), "");
    animator.speed = 9999;
    animator.onEvent = [this](const std::string& operation, int) {
        heard += operation;
        // From here a frame lasts one second instead of 167, so the change has to count for the
        // events still to come.
        if (operation == "a") animator.speed = 60;  // one second a frame
        if (operation == "b") object.SetActive(false);
    };
    bool done = false;
    animator.Play("in", [&] { done = true; });
    Run(1 / 60.0f);
    // Whether "b" comes in this same frame is left open; just the first event is certain.
    EXPECT_EQ(heard.substr(0, 1), "a");
    Run(1);
    EXPECT_EQ(heard, "ab");
    // Hiding the object ends the play before "c", and the callback still comes.
    EXPECT_TRUE(done);
}

TEST_F(AnimatorTest, EveryPlayEndsOnceAlsoWhereNothingCanPlay) {
    ASSERT_EQ(Read(R"({"states": {"long": {"length": 9}, "short": {"length": 0.1}}})"), "");
    std::string ends;
    animator.Play("no such state", [&] { ends += "missing "; });
    animator.Play("long", [&] { ends += "replaced "; });
    animator.Play("short", [&] { ends += "short "; });
    Run(0.2f);
    animator.Play("long", [&] { ends += "hidden "; });
    object.SetActive(false);
    animator.Play("long", [&] { ends += "inactive "; });
    // A state that doesn't exist and an inactive object end the play at once; otherwise the end
    // comes with a new Play, the end of the state, or hiding.
    EXPECT_EQ(ends, "missing replaced short hidden inactive ");
}

TEST_F(AnimatorTest, LoopsKeepFiring) {
    ASSERT_EQ(Read(R"({"states": {"beat": {"loop": true, "length": 0.5, "events": [[0, "tick"]]}}})"), "");
    animator.Play("beat");
    // The ticks fall at 0, 0.5, 1 and 1.5 seconds. Stopping short of 2 keeps the count clear of
    // rounding at the next one.
    Run(1.9f);
    EXPECT_EQ(heard, "tick0 tick0 tick0 tick0 ");
}

// In turn: an unknown property, keys out of order, a next state that doesn't exist, and an event
// after the end of its state.
TEST_F(AnimatorTest, ExplainsWhatIsWrong) {
    EXPECT_NE(Read(R"({"states": {"a": {"tracks": {"part.colour": [[0, 1]]}}}})"), "");
    EXPECT_NE(Read(R"({"states": {"a": {"tracks": {"part.x": [[1, 1], [0, 1]]}}}})"), "");
    EXPECT_NE(Read(R"({"states": {"a": {"next": [{"to": "b"}]}}})"), "");
    EXPECT_NE(Read(R"({"states": {"a": {"length": 1, "events": [[2, "late"]]}}})"), "");
}

}  // namespace
}  // namespace engine
