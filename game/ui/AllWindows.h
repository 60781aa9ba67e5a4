#pragma once

namespace duskvale {

// All windows of the game, whatever room they live in.
class UIConfigs {
  public:
    // Makes them known to UIM, before the first one opens.
    static void InitUICfg();
    // Runs are played on the board that lies in their window; an option of the program.
    static inline bool canvasBoard = false;
};

}  // namespace duskvale
