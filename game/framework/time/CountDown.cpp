#include "game/framework/time/CountDown.h"

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"

namespace duskvale {

struct CountDown::State {
    std::string key;
    bool debug;
    // Finished at 0.
    std::int32_t nowStep;
    std::vector<Continuation> continuations = {};
    // What End handed out; finishes after the continuations' own tokens.
    CountDown next = {};
};

namespace {

// A step that throws counts as finished, so that the rest of the turn goes on.
CountDown RunStep(const CountDown::Continuation& step) {
    try {
        return step();
    } catch (...) {
        engine::Log::Caught("调用countDown结束方法出现异常");
        return {};
    }
}

CountDown RunSteps(const std::vector<CountDown::Continuation>& steps) {
    if (steps.size() == 1) return RunStep(steps.front());
    std::vector<CountDown> tokens;
    for (const auto& step : steps) tokens.push_back(RunStep(step));
    return CountDown::Start(tokens);
}

}  // namespace

const CountDown CallNowCountDown::Instance;

CountDown::CountDown(std::shared_ptr<State> state) : state(std::move(state)) {}

CountDown CountDown::Start(std::int32_t stepCount, std::string key, bool debug) {
    if (stepCount <= 0) return {};
    if (debug) engine::Log::Info("start count down:" + key + " left " + std::to_string(stepCount));
    return CountDown(std::make_shared<State>(State{std::move(key), debug, stepCount}));
}

CountDown CountDown::Start(std::string key, bool debug, const std::vector<CountDown>& tokens) {
    const auto open =
        std::count_if(tokens.begin(), tokens.end(), [](const auto& token) { return !token.IsFinished(); });
    CountDown joined = Start(static_cast<std::int32_t>(open), std::move(key), debug);
    for (const CountDown& token : tokens) {
        if (!token.IsFinished()) token.End([joined] { joined.Next(); });
    }
    return joined;
}

bool CountDown::IsFinished() const {
    return !state || state->nowStep <= 0;
}

void CountDown::Next(std::string_view debugKey) const {
    // A loop, not a recursion: a long chain of steps that finish at once must not use up the stack.
    for (CountDown token = *this;;) {
        if (token.IsFinished()) {
            engine::Log::Warning("countDown is finish");
            return;
        }
        State& now = *token.state;
        --now.nowStep;
        if (now.debug) {
            std::string from = debugKey.empty() ? "" : "(" + std::string(debugKey) + ")";
            engine::Log::Info(now.key + "next" + from + ",left:" + std::to_string(now.nowStep));
        }
        if (now.nowStep > 0 || now.continuations.empty()) return;

        // Let go of what the steps captured: it often holds this very token.
        std::vector<Continuation> steps = std::exchange(now.continuations, {});
        CountDown next = std::exchange(now.next, {});
        CountDown result = RunSteps(steps);
        if (!result.IsFinished()) {
            result.End([next] { next.Next(); });
            return;
        }
        token = next;
        debugKey = {};
    }
}

CountDown CountDown::Chain(Continuation step) const {
    if (IsFinished()) return RunStep(step);
    if (state->continuations.empty()) {
        state->next = Start(1);
    } else {
        engine::Log::Warning("endCall already set");
    }
    state->continuations.push_back(std::move(step));
    return state->next;
}

}  // namespace duskvale
