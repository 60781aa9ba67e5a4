#include "game/framework/base/Session.h"

#include <algorithm>
#include <mutex>
#include <utility>
#include <vector>

namespace duskvale {
namespace {

struct Known {
    std::vector<std::pair<Lasts, std::function<void()>>> resets;
    // Those in use, in the order in which they were made.
    std::vector<std::pair<Lasts, LastingState*>> states;
    // A state's constructor may use others.
    std::recursive_mutex lock;
};

Known& All() {
    // Never destroyed: states that are still there when the program ends tell it that they go.
    static Known& all = *new Known;
    return all;
}

LastingState* Latest(bool isGameOver) {
    const std::lock_guard guard(All().lock);
    const auto& states = All().states;
    const auto found = std::find_if(states.rbegin(), states.rend(),
                                    [&](const auto& each) { return isGameOver || each.first == Lasts::Player; });
    return found == states.rend() ? nullptr : found->second;
}

void ResetVariables(bool isGameOver) {
    for (const auto& [lasts, reset] : All().resets)
        if (isGameOver || lasts == Lasts::Player) reset();
}

void End(bool isGameOver) {
    ResetVariables(isGameOver);
    while (LastingState* latest = Latest(isGameOver)) {
        latest->End();
        // As it ended it may have set one again.
        if (!Latest(isGameOver)) ResetVariables(isGameOver);
    }
}

}  // namespace

void Session::EndPlayer() {
    End(false);
}

void Session::EndGame() {
    End(true);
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
    All().resets.emplace_back(lasts, std::move(reset));
}

template class ResetWith<Lasts::Game>;
template class ResetWith<Lasts::Player>;

}  // namespace duskvale
