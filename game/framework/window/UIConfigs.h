#pragma once

namespace duskvale {

// The table of all windows of the game.
class UIConfigs {
  public:
    // Makes them known to UIM, once, before the first one opens.
    static void InitUICfg();
};

}  // namespace duskvale
