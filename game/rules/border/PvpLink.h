#pragma once
#include "game/protocol/records/PvpRecords.h"

namespace duskvale {

// What the rules of a match tell the other side. The relay of the match derives from it; without one nothing is sent.
class PvpLink {
  public:
    virtual ~PvpLink() = default;

    static PvpLink& Now();
    static void Use(PvpLink* link);

    // A past match is shown again: nobody acts in it, and nothing that happens counts.
    virtual bool IsPlayback() const { return false; }
    // A match begins: its actions are counted from the start.
    virtual void StarNewGame() {}
    // The relay adds the number, the roles' states and the step.
    virtual void SendOperation(const PvpActionVo& /*action*/) {}
    // Both players have had their turn, and the board is at rest.
    virtual void SendTurnEnd() {}
    // The local player has lost.
    virtual void SendGameOver() {}
};

}  // namespace duskvale
