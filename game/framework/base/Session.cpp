#include "game/framework/base/Session.h"

#include <algorithm>
#include <array>
#include <mutex>
#include <utility>
#include <vector>

#include "game/framework/base/Callback.h"

namespace duskvale {
namespace {

struct Known {
    // By how long the variables last.
    std::array<std::vector<std::function<void()>>, 3> resets;
    // Those in use, in the order in which they were made.
    std::vector<std::pair<Lasts, LastingState*>> states;
    // A state's constructor may use others.
    std::recursive_mutex lock;
    Lifetime run;
};

Known& All() {
    // Never destroyed: states that are still there when the program ends tell it that they go.
    static Known& all = *new Known;
    return all;
}

LastingState* Latest(Lasts ended) {
    const std::lock_guard guard(All().lock);
    const auto& states = All().states;
    const auto found =
        std::find_if(states.rbegin(), states.rend(), [ended](const auto& each) { return each.first <= ended; });
    return found == states.rend() ? nullptr : found->second;
}

void ResetVariables(Lasts ended) {
    for (std::size_t lasts = 0; lasts <= static_cast<std::size_t>(ended); ++lasts)
        for (const auto& reset : All().resets[lasts]) reset();
}

void End(Lasts ended) {
    All().run.Renew();
    ResetVariables(ended);
    while (LastingState* latest = Latest(ended)) {
        latest->End();
        // As it ended it may have set one again.
        if (!Latest(ended)) ResetVariables(ended);
    }
}

}  // namespace

void Session::EndRun() {
    End(Lasts::Run);
}

const Lifetime& Session::RunLife() {
    return All().run;
}

void Session::EndPlayer() {
    End(Lasts::Player);
}

void Session::EndGame() {
    End(Lasts::Game);
}

void LastingState::Begin(const std::function<bool()>& make) {
    const std::lock_guard guard(All().lock);
    if (make()) All().states.emplace_back(lasts, this);
}

void LastingState::Forget() {
    const std::lock_guard guard(All().lock);
    std::erase_if(All().states, [this](const auto& each) { return each.second == this; });
}

template <Lasts lasts>
void ResetWith<lasts>::Add(std::function<void()> reset) {
    All().resets[static_cast<std::size_t>(lasts)].push_back(std::move(reset));
}

template class ResetWith<Lasts::Game>;
template class ResetWith<Lasts::Player>;
template class ResetWith<Lasts::Run>;

}  // namespace duskvale
