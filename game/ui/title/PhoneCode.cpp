#include "game/ui/title/PhoneCode.h"

#include <string>

#include "engine/base/Clock.h"
#include "engine/draw/Text.h"
#include "game/framework/widget/UIButton.h"

namespace duskvale {

void PhoneCode::Sent() {
    _lastSendTime = engine::Clock::MonotonicMs();
}

void PhoneCode::Show(UIButton& button, engine::Text& label) {
    constexpr std::int64_t pause = 60;
    if (!_lastSendTime) return;
    const std::int64_t seconds = (engine::Clock::MonotonicMs() - *_lastSendTime) / 1000;
    const bool isOver = seconds > pause;
    if (isOver) _lastSendTime.reset();
    if (button.Disable() == isOver) button.Disable(!isOver);
    label.SetText(isOver ? "发送验证码" : std::to_string(pause - seconds) + "S");
}

}  // namespace duskvale
