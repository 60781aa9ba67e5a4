#pragma once
#include <cstdint>
#include <optional>

#include "engine/base/Ref.h"

namespace engine {
class Text;
}

namespace duskvale {

class UIButton;

// The button that asks for a code by phone: after each code it counts down before it can be used again.
class PhoneCode {
  public:
    void Sent();
    // Every frame: shows what is left on the button and its label.
    void Show(UIButton& button, engine::Text& label);

  private:
    std::optional<std::int64_t> _lastSendTime;  // monotonic milliseconds
};

}  // namespace duskvale
