#pragma once

namespace duskvale {

// The first lesson's run. Nobody loses it: who falls or gets stuck tries the level again.
class TutorialRun {
  public:
    // From the first screen straight onto the board.
    static void Start();
    // For lessons in other runs: the role rises again where it has fallen, with a card that helps.
    static void SetSafe(bool safe);
};

}  // namespace duskvale
