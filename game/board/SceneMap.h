#pragma once
#include <functional>
#include <vector>

#include "game/rules/Fwd.h"

namespace engine {
class Object;
}

namespace duskvale {

class SceneCardManager;
struct PvpActionVo;

// The board scene of the running run, from its start to its stop. Every frame it asks the player's pointer, moves what
// is on its way, plays what the opponent of a match has done, and brings the picture in line with the run.
class SceneMap {
  public:
    // Before the window of the run opens. The board is made once and used for all runs.
    static void GameStart();
    // The window of the run carries a board of its own (see CardsPanel): until the run ends, it takes this one's place.
    static void PlayIn(engine::Object& board);
    // When that window has closed, and before the screens of the game go.
    static void Stop();
    static bool IsRun() { return isRun; }

    // None before the first start.
    static SceneCardManager* Cards();

    // Plays what a match has seen so far, within the call.
    static void FastActions(const std::vector<PvpActionVo>& actions);
    // What the opponent has done and the board has not shown yet.
    static int ActionCount();

    // While it is open, taps on the board go to the receiver: the player chooses, or is taught.
    using Receiver = std::function<void(const ViewPtr&)>;
    static void OpenSelectCard(Receiver receiver);
    static void CloseSelectCard();
    static bool IsOpenSelectCard() { return onSelect != nullptr; }
    static void OnSelect(const ViewPtr& view);

    static float CanvasUnitsPerPixel();

  private:
    static void Frame();

    static inline bool isRun = false;
    static inline Receiver onSelect;
};

}  // namespace duskvale
