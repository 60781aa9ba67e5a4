#pragma once
#include <cstdint>
#include <vector>

#include "game/framework/base/Callback.h"
#include "game/protocol/records/PvpRecords.h"
#include "game/rules/border/PvpLink.h"

namespace duskvale {

struct NetEventData;

// Shows a past match again, as its player has seen it. It takes the place of the link to the server, so that nothing is
// told and nothing counts. It ends with the last action, or when the player leaves.
class PvpPlayback : public PvpLink {
  public:
    PvpPlayback();

    // The server's answer to who wants to see a match.
    static void OnRecord(const NetEventData& event);

    bool IsPlayback() const override { return true; }

  private:
    void Start(const PvpNetReconnectVo& match);
    void Frame();
    void Stop();

    // What is still to be shown, the next one last.
    std::vector<PvpActionVo> actions;
    // Monotonic milliseconds: since when the board is at rest, and when it was last given something.
    std::int64_t restSince = 0, lastGiven = 0;
    Lifetime life;
};

}  // namespace duskvale
