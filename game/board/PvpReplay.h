#pragma once
#include <deque>
#include <vector>

#include "game/framework/base/Callback.h"
#include "game/rules/modes/PvpMapData.h"

namespace duskvale {

class SceneCardManager;

// Plays here what the opponent of a match has done elsewhere, one thing after the other. What cannot be right is left
// out, with a line in the log.
class PvpReplay {
  public:
    explicit PvpReplay(SceneCardManager& cards);

    // The next one, if it may already be played. The board must be still.
    void Step();
    // All of it within the call, without a picture; then the board shows what has come of it.
    void FastActions(const std::vector<PvpActionVo>& actions);
    int Count() const { return static_cast<int>(waiting.size()); }
    void Clear() { waiting.clear(); }

  private:
    void Add(const PvpActionVo& message);

    SceneCardManager& cards;
    // The oldest first.
    std::deque<PvpActionVo> waiting;
    Lifetime life;
};

}  // namespace duskvale
