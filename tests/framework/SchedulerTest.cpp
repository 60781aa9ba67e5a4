/*
 * Drives the frame scheduler, the event bus and the countdown tokens by hand and checks the order
 * in which their callbacks run. Callbacks append a word to one shared list; Tick moves the held
 * clock and runs one update, and Take hands over the list and empties it for the next step. As the
 * clock is held, a due time can be met to the millisecond. Schedules and listeners are reached
 * through static functions, so the session is ended before and after each test to keep them out of
 * the next one.
 */
#include <gtest/gtest.h>

#include <memory>
#include <optional>
#include <stdexcept>
#include <vector>

#include "engine/base/Clock.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/CountDown.h"
#include "game/framework/time/FM.h"

namespace duskvale {
namespace {

using Calls = std::vector<std::string>;

class SchedulerTest : public testing::Test {
  protected:
    void SetUp() override {
        Session::EndGame();
        engine::Clock::Hold(1'700'000'000'000);
    }
    void TearDown() override {
        // Ends the session while the fixture's list still exists, because callbacks left over hold
        // a pointer to the fixture. Only then is the clock let go.
        SetUp();
        engine::Clock::Reset();
    }

    void Tick(std::int64_t ms = 0) {
        // The clock moves first, so a delay due at exactly the new time runs in this update.
        engine::Clock::Advance(ms);
        FM::Update();
    }
    auto Note(std::string text) {
        return [this, text] { calls.push_back(text); };
    }
    // Owner and name decide whether two callbacks are equal. Two calls with the same name
    // therefore give equal callbacks, although each carries a function object of its own.
    Callback Named(std::string name) { return {this, name, Note(name)}; }
    Calls Take() { return std::exchange(calls, {}); }

    Calls calls;
};

using FMTest = SchedulerTest;
using EMTest = SchedulerTest;
using CountDownTest = SchedulerTest;

TEST_F(FMTest, PerFrameCallbacksRunUntilAnEqualOneIsCancelled) {
    FM::RegisterUpdate(Named("a"));
    FM::RegisterUpdate(Named("a"));
    // Changes the schedule in the middle of a pass. What it registers waits for the next frame,
    // and registering it twice still gives one call; what it cancels further down the list is
    // skipped at once, so "c" never runs.
    FM::RegisterUpdate({this, "b", [this] {
                            calls.push_back("b");
                            FM::RegisterUpdate(Named("late"));
                            FM::RegisterUpdate(Named("late"));
                            FM::CancelUpdate(Named("c"));
                        }});
    FM::RegisterUpdate(Named("c"));
    Tick();
    EXPECT_EQ(Take(), (Calls{"a", "b"}));
    FM::CancelUpdate(Named("a"));
    // "b" registers "late" again here, but an equal one is already there, so the list shows it
    // once.
    Tick();
    EXPECT_EQ(Take(), (Calls{"b", "late"}));
}

TEST_F(FMTest, NextFrameCallbacksRunOnceAndTheirOwnAFrameLater) {
    // A next-frame callback that registers another one puts it off to the following frame, while a
    // cancelled one that is still waiting in this frame is dropped before its turn.
    FM::Nextframe([this] {
        calls.push_back("first");
        FM::Nextframe(Note("second"));
        FM::CancelNexframe(Named("gone"));
    });
    FM::Nextframe(Named("gone"));
    Tick();
    EXPECT_EQ(Take(), (Calls{"first"}));
    Tick();
    // A third frame shows that "second" does not come again.
    Tick();
    EXPECT_EQ(Take(), (Calls{"second"}));
}

TEST_F(FMTest, NothingRunsOnceItIsDisposedOf) {
    const auto schedule = [this] {
        FM::RegisterUpdate(Named("frame"));
        FM::Nextframe(Note("next"));
        FM::Delay(0, Note("delay"));
    };
    schedule();
    FM::RegisterUpdate([this] {
        calls.push_back("end");
        // Disposal in the middle of an update also drops the next-frame callback and the delay of
        // 0, both of which would have run in this same tick.
        FM::Dispose();
    });
    Tick();
    // After disposal new registrations are ignored, until the end of the game opens the scheduler
    // again.
    schedule();
    Tick(10);
    EXPECT_EQ(Take(), (Calls{"frame", "end"}));
    Session::EndGame();
    schedule();
    Tick();
    // One each of the per-frame, next-frame and delayed kinds; a fourth call would mean that
    // something from before the disposal had survived.
    EXPECT_EQ(Take().size(), 3u) << "the next game";
}

TEST_F(FMTest, DelaysRunByDueTimeAlsoWhenTheDateIsSetBack) {
    // Two delays due at the same moment keep the order in which they were registered.
    FM::Delay(100, Note("b"));
    FM::Delay(100, Note("c"));
    FM::Delay(50, [this] {
        calls.push_back("a");
        // A delay of 0 set by a running delay is due already and still runs in the same update.
        FM::Delay(0, Note("at once"));
    });
    FM::Timer cancelled = FM::Delay(60, Note("never"));
    FM::DelDelay(cancelled);
    // Sets the date far back after the delays were registered. They must still count elapsed time:
    // 49 + 1 = 50 ms brings "a", and 50 more bring "b" and "c" at 100.
    engine::Clock::Hold(1);
    Tick(49);
    EXPECT_EQ(Take(), (Calls{}));
    Tick(1);
    EXPECT_EQ(Take(), (Calls{"a", "at once"}));
    Tick(50);
    EXPECT_EQ(Take(), (Calls{"b", "c"}));
}

TEST_F(FMTest, AThrowingCallbackDisturbsNoOther) {
    // Registered ahead of a good callback in each of the three kinds, so an exception that ended
    // the pass would show as a missing word.
    auto fail = [] { throw std::runtime_error("expected by the test"); };
    FM::RegisterUpdate(fail);
    FM::RegisterUpdate(Note("frame"));
    FM::Nextframe(fail);
    FM::Nextframe(Note("next"));
    FM::Delay(0, fail);
    FM::Delay(0, Note("delay"));
    Tick();
    EXPECT_EQ(Take(), (Calls{"frame", "next", "delay"}));
    Tick();
    EXPECT_EQ(Take(), (Calls{"frame"}));
}

TEST_F(FMTest, ACallbackIsSilentOnceItsOwnerIsGone) {
    // The callbacks only watch their owner. If they kept it alive, the reset below would change
    // nothing and all three would still be heard.
    auto owner = std::make_shared<int>();
    FM::RegisterUpdate({owner, Note("frame")});
    FM::Delay(0, {owner, Note("delay")});
    EM::Add("event", {owner, Note("event")});
    owner.reset();
    Tick();
    EM::Send("event");
    EXPECT_EQ(Take(), (Calls{}));
}

TEST_F(FMTest, ResetFromInsideACallbackStopsTheRest) {
    FM::RegisterUpdate([this] {
        calls.push_back("reset");
        // Ending the game from inside the pass drops the rest of it, and the second tick shows
        // that the running callback is gone as well.
        Session::EndGame();
    });
    FM::RegisterUpdate(Note("frame"));
    FM::Nextframe(Note("next"));
    FM::Delay(0, Note("delay"));
    Tick();
    Tick();
    EXPECT_EQ(Take(), (Calls{"reset"}));
}

TEST_F(EMTest, ListenersRunByScoreAndRemovalWaitsForTheDispatch) {
    std::string low = EM::Add("event", Note("low"));
    // The higher score goes first, so this listener changes the list before "low" has its turn.
    // Both changes wait for the end of the dispatch: "low" still hears the first event, and "new"
    // is heard from the second on. The second dispatch adds another "new", which again is not
    // heard in it.
    EM::Add("event", 1000, [&] {
        calls.push_back("high");
        EM::Remove(low);
        EM::Add("event", 500, Note("new"));
    });
    EM::Send("event");
    EXPECT_EQ(Take(), (Calls{"high", "low"}));
    EM::Send("event");
    EXPECT_EQ(Take(), (Calls{"high", "new"}));
    EM::Send("nobody listens");
}

TEST_F(EMTest, LetsGoOfAListenerWhoseOwnerIsGoneAlsoWhenNobodySendsItsEvent) {
    // Its use count tells whether the listener still exists: 2 is this pointer and the copy in the
    // listener, 1 means the listener has been freed.
    const auto held = std::make_shared<int>();
    auto owner = std::make_optional<Lifetime>();
    EM::Add("event", {*owner, [held](const std::string&, const std::any&) {}});
    owner.reset();
    EXPECT_EQ(held.use_count(), 2);
    // Adding to the same event sweeps out listeners whose owner has gone, so they do not pile up
    // when the event is never sent.
    EM::Add("event", Note("next"));
    EXPECT_EQ(held.use_count(), 1);
}

TEST_F(EMTest, AddOnceListenersHearOneDispatchUnlessTheyThrow) {
    EM::AddOnce("event", [this] {
        calls.push_back("once");
        // Sends the event again while this listener is still running. It must already be out of
        // reach, or the calls would nest without end.
        EM::Send("event");
    });
    bool fails = true;
    EM::AddOnce("event", [&] {
        // Throws on the first call only. A listener that throws is not used up and gets another
        // dispatch; once it has succeeded, later ones pass it by.
        if (std::exchange(fails, false)) throw std::runtime_error("expected by the test");
        calls.push_back("second try");
    });
    EM::Send("event");
    EM::Send("event");
    EM::Send("event");
    EXPECT_EQ(Take(), (Calls{"once", "second try"}));
}

TEST_F(EMTest, RemovesTheLatestOfEqualListeners) {
    EventCallback callback{this, "listener", Note("called")};
    EM::Add("event", callback);
    EM::Add("event", 7, callback);
    // Has another function but the same owner and name, so it counts as equal. One of the two
    // listeners goes, and a single call shows that the other stays.
    EM::Remove("event", EventCallback{this, "listener", Note("other")});
    EM::Send("event");
    EXPECT_EQ(Take(), (Calls{"called"}));
}

TEST_F(EMTest, ADeferredEventArrivesInTheNextTickWithItsPayload) {
    EM::Add("event", [this](const std::string& event, const std::any& payload) {
        calls.push_back(event + std::any_cast<std::string>(payload));
    });
    // With false the event waits for the next tick, and its payload must be kept until then. The
    // payload has to be a std::string, as any_cast accepts only the exact type and would throw for
    // a literal.
    EM::Send("event", std::string("!"), false);
    EXPECT_EQ(Take(), (Calls{}));
    Tick();
    EXPECT_EQ(Take(), (Calls{"event!"}));
}

struct Gained {
    // Typed events travel under this name, so a plain string event can carry the same one.
    static constexpr const char* Name = "gained";
    int count = 0;
};

TEST_F(EMTest, TypedListenersGetTheEventItselfAndNothingElse) {
    auto life = std::make_unique<Lifetime>();
    EM::Add<Gained>(*life, [this](const Gained& event) { calls.push_back("gained " + std::to_string(event.count)); });
    // The score of 1 puts it ahead of the listener that was added first without a score.
    EM::AddOnce<Gained>({}, Note("once"), 1);
    EM::Send(Gained{3});
    EXPECT_EQ(Take(), (Calls{"once", "gained 3"}));
    // The payload is an int and no Gained, so the typed listener is passed over instead of being
    // called with a wrong type.
    EM::Send("gained", 3);  // not what the name stands for
    EXPECT_EQ(Take(), (Calls{}));
    life.reset();
    EM::Send(Gained{4});
    EXPECT_EQ(Take(), (Calls{}));
}

TEST_F(CountDownTest, AChainWaitsForTheTokensOfItsSteps) {
    CountDown start = CountDown::Start(2);
    CountDown step = CountDown::Start(3);
    // The first step runs on the second Next of start. It returns a token, so the step after it
    // waits until that token has had its own three.
    start
        .End([&] {
            calls.push_back("step");
            return step;
        })
        .End(Note("end"));
    start.Next();
    EXPECT_EQ(Take(), (Calls{}));
    start.Next();
    EXPECT_EQ(Take(), (Calls{"step"}));
    step.Next();
    step.Next();
    EXPECT_EQ(Take(), (Calls{}));
    step.Next();
    EXPECT_EQ(Take(), (Calls{"end"}));
}

TEST_F(CountDownTest, AFinishedTokenRunsTheNextStepAtOnce) {
    CountDown surplus = CountDown::Start(1);
    surplus.Next();
    surplus.Next();
    // Each of these is finished before End is called, surplus even by one Next too many. The step
    // must then run inside End, and as it returns nothing to wait for, the token that End gives
    // back is finished too.
    for (const CountDown& token : {CallNowCountDown::Instance, CountDown::Start(0), CountDown::Start({}), surplus}) {
        EXPECT_TRUE(token.End(Note("ran")).IsFinished());
        EXPECT_EQ(Take(), (Calls{"ran"}));
    }
}

TEST_F(CountDownTest, AJoinedTokenAndASecondStepWaitForAll) {
    CountDown a = CountDown::Start(1), b = CountDown::Start(1), inner = CountDown::Start(1);
    // A default-made token in a join counts as finished, so only a and b are waited for.
    CountDown::Start({a, CountDown(), b}).End(Note("joined"));
    // This is the second step hung on a, and both must run. Its own successor waits for inner, so
    // a.Next() alone brings neither word.
    CountDown after = a.End([&] { return inner; });
    after.End(Note("after"));
    a.Next();
    EXPECT_EQ(Take(), (Calls{}));
    b.Next();
    EXPECT_EQ(Take(), (Calls{"joined"}));
    inner.Next();
    EXPECT_EQ(Take(), (Calls{"after"}));
}

TEST_F(CountDownTest, AStepThatThrowsDoesNotStopTheChain) {
    CountDown token = CountDown::Start(1);
    // A step that throws counts as one that returned nothing, so the next step follows at once.
    token.End([] { throw std::runtime_error("expected by the test"); }).End(Note("goes on"));
    token.Next();
    EXPECT_EQ(Take(), (Calls{"goes on"}));
}

TEST_F(CountDownTest, ALongChainOfInstantStepsKeepsTheStackFlat) {
    CountDown start = CountDown::Start(1), last = start;
    int steps = 0;
    // Each step hangs on the token of the one before. A single Next then has to work through all
    // of them in a loop, since a nested call for each of 200,000 steps could exhaust the stack.
    for (int i = 0; i < 200'000; ++i) last = last.End([&steps] { ++steps; });
    start.Next();
    EXPECT_EQ(steps, 200'000);
}

}  // namespace
}  // namespace duskvale
