#include "engine/anim/Animator.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/anim/Clip.h"
#include "engine/assets/Fields.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/scene/Object.h"

namespace engine {

struct Animator::Way {
    std::string to;
    bool atEnd = false;
    std::vector<std::pair<std::string, int>> conditions;
};

struct Animator::State {
    Clip clip;
    std::vector<Way> ways;
};

namespace {
// Sums of 1/60 fall short of whole seconds by a little.
constexpr float tolerance = 1e-4f;
}  // namespace

Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::Describe(Fields& f) {
    f("speed", speed)("start", start);
    f("states", [this, &f](const Json& json) { ReadStates(json, f); });
}

void Animator::ReadStates(const Json& json, Fields& fields) {
    for (const auto& [name, stateJson] : json.items()) {
        auto state = std::make_unique<State>();
        state->clip = Clip::Read(stateJson, fields);
        for (const Json& wayJson : stateJson.value("next", Json::array())) {
            Way way{wayJson.at("to").get<std::string>(), wayJson.value("atEnd", false), {}};
            if (!json.contains(way.to)) throw std::invalid_argument("no state \"" + way.to + "\" to go on to");
            const Json conditions = wayJson.value("if", Json::object());
            for (const auto& [parameter, wanted] : conditions.items())
                way.conditions.emplace_back(parameter, wanted.is_boolean() ? wanted.get<bool>() : wanted.get<int>());
            state->ways.push_back(std::move(way));
        }
        states_[name] = std::move(state);
    }
}

bool Animator::Has(const std::string& state) const {
    return states_.contains(state);
}

int Animator::parameter(const std::string& name) const {
    auto found = parameters_.find(name);
    return found == parameters_.end() ? 0 : found->second;
}

void Animator::OnEnable() {
    if (!start.empty() && !playing_) Play(start);
}

void Animator::OnDisable() {
    Stop();
}

void Animator::Play(const std::string& state, std::function<void()> done) {
    if (!Has(state) || !IsActive()) {
        if (!Has(state)) Log::Warning(object().name + " has no animation \"" + state + "\"");
        Stop();
        if (done) done();
        return;
    }
    // The earlier one is told last: it may well play something else.
    auto earlier = std::exchange(done_, std::move(done));
    Enter(state);
    now_->clip.Show(object(), 0);
    if (earlier) earlier();
}

void Animator::Enter(const std::string& state) {
    auto found = states_.find(state);
    now_ = found->second.get();
    state_ = found->first;
    time_ = 0;
    nextEvent_ = 0;
    playing_ = leading_ = true;
}

void Animator::Stop() {
    playing_ = leading_ = false;
    if (auto done = std::exchange(done_, {})) done();
}

bool Animator::TakeWay(bool atEnd) {
    for (const Way& way : now_->ways) {
        if (way.atEnd && !atEnd) continue;
        if (!std::ranges::all_of(way.conditions, [&](const auto& c) { return parameter(c.first) == c.second; }))
            continue;
        auto done = std::exchange(done_, {});
        Enter(way.to);
        if (done) done();
        return true;
    }
    return false;
}

void Animator::OnFrame(float seconds) {
    float left = seconds;  // real ones, as events may change the speed
    // `idle` stops circles of states that take no time.
    for (int idle = 0; leading_ && speed > 0 && idle < 100; ++idle) {
        if (TakeWay(!playing_)) continue;
        if (!playing_) return;
        Clip& clip = now_->clip;
        const bool event = nextEvent_ < clip.events.size();
        const float stop = event ? clip.events[nextEvent_].time : clip.length;
        if (time_ + left * speed + tolerance < stop) {
            time_ += left * speed;
            break;
        }
        if (stop > time_) {
            left = std::max(left - (stop - time_) / speed, 0.0f);
            time_ = stop;
            idle = 0;
        }
        clip.Show(object(), time_);
        if (event) {
            const Clip::Event& crossed = clip.events[nextEvent_++];
            if (onEvent) onEvent(crossed.operation, crossed.argument);
        } else if (TakeWay(true)) {
            continue;
        } else if (clip.loop && clip.length > 0) {
            time_ = 0;
            nextEvent_ = 0;
        } else {
            playing_ = false;
            if (auto done = std::exchange(done_, {})) done();
        }
    }
    if (playing_) now_->clip.Show(object(), time_);
}

}  // namespace engine
