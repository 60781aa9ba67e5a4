#pragma once
#include <string>

#include "game/framework/window/UIM.h"

namespace duskvale {

// The ways from one screen to the next. A screen that this build does not have answers with a toast.
class Screens {
  public:
    static void Open(const std::string& key, const UIM::Ready& success = {});
    static void Switch(const std::string& key, WindowSwitchMode mode = WindowSwitchMode::None,
                       const UIM::Ready& success = {});
    static void NotYet();

  private:
    static bool Check(const std::string& key);
};

}  // namespace duskvale
