#pragma once

namespace duskvale {

// All windows of the game, whatever room they live in.
class UIConfigs {
  public:
    // Makes them known to UIM, before the first one opens.
    static void InitUICfg();
};

}  // namespace duskvale
