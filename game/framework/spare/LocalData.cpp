#include "game/framework/spare/LocalData.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/framework/base/Session.h"
#include "game/framework/spare/LocalTool.h"
#include "game/framework/time/FM.h"

namespace duskvale {
namespace {

constexpr std::int64_t intervalMs = 120000;

struct State {
    std::vector<std::shared_ptr<LocalData>> wait;
    std::int64_t saveTime = -intervalMs;
    Lifetime life;

    State() {
        FM::RegisterUpdate({life, [this] {
                                if (!wait.empty() && engine::Clock::MonotonicMs() > saveTime + intervalMs)
                                    LocalData::SaveAll();
                            }});
    }
};
PerGame<State> state;

}  // namespace

void LocalData::Save() {
    auto& wait = state->wait;
    if (std::find(wait.begin(), wait.end(), shared_from_this()) == wait.end()) wait.push_back(shared_from_this());
}

void LocalData::SaveAll() {
    state->saveTime = engine::Clock::MonotonicMs();
    // What cannot be written waits for the next time.
    for (const auto& data : std::exchange(state->wait, {})) {
        try {
            LocalTool::SetObj(data->name, *data);
        } catch (const std::exception& error) {
            engine::Log::Error("保存数据[" + data->name + "]出现异常:" + error.what());
            state->wait.push_back(data);
        }
    }
}

}  // namespace duskvale
