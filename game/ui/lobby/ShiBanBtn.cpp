#include "game/ui/lobby/ShiBanBtn.h"

#include <algorithm>
#include <random>

#include "engine/assets/Fields.h"
#include "engine/base/Clock.h"
#include "engine/draw/Image.h"
#include "game/data/ids/AchieveIds.h"
#include "game/framework/widget/Extends.h"
#include "game/net/SendEventLogic.h"

namespace duskvale {

void ShiBanBtn::Describe(engine::Fields& fields) {
    fields("image", image);
}

void ShiBanBtn::OnLoaded() {
    Extends::AddClick(
        object(), [this] { Tap(); }, false);
}

void ShiBanBtn::SetLight(float value) {
    _na = std::clamp(value, 0.f, 1.f);
    image->color = {1, 1, 1, _na};
}

void ShiBanBtn::Tap() {
    if (_na >= 1) return;
    static std::minstd_rand random{std::random_device{}()};
    lastClick = engine::Clock::MonotonicMs();
    SetLight(_na + 0.05f + static_cast<float>(random() % 1000) * 0.00005f);
    if (_na >= 1) SendEventLogic::AchieveComplete(AchieveIds::StoneTablet);
}

void ShiBanBtn::OnFrame(float) {
    constexpr std::int64_t patienceMs = 500;
    if (_na <= 0.01f || _na >= 1 || engine::Clock::MonotonicMs() - lastClick <= patienceMs) return;
    SetLight(_na - 0.01f);
}

}  // namespace duskvale
