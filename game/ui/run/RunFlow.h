#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/protocol/records/RewardItemVo.h"

namespace duskvale {

struct GameOverResult;
struct GameStartResult;
struct NetEventData;

// How the game goes into a run and out of it: from the server's start record to the window of the run, and from its end
// over the result to the screen from which it was started.
class RunFlow {
  public:
    // How a run ended, as the server counts it.
    enum class Over { Won = 1, Died = 2, NoWayOut = 3, Quit = 5 };

    // Answers of the server.
    static void StoreRefreshResult(const NetEventData& event);

    // The stamina that the player got back at his login for a run that the end of the game had broken off.
    static inline int brokenOff = 0;
    // Once, when he first comes to the lobby.
    static void TellOfBrokenOff();

    static void Start(const GameStartResult& start);

    // Tells the server. The report is kept until it arrives, also beyond the end of the game.
    static void Report(Over over);
    // The same for a run whose result nobody looks at: then leaves it, with the server's answer or, when there is none
    // for a while, without.
    static void ReportAndLeave(Over over);
    static void Received(int gameId, const GameOverResult& result);

    // See NetHost. The run has come to its end when the player has nothing left to do but wait for the server's answer.
    static void LoginEnded(const std::string& why, std::function<void()> leave);
    // True when the login has ended during the run, so that no answer comes: the player is on his way to a new one.
    static bool LeaveForLogin();

    // The role rises again where it has fallen.
    static void Revive();

    // To the cards that the run has unlocked, and back to where it was chosen.
    static void Leave();
    // To the lobby; the result comes when the server is back.
    static void LeaveWithoutResult();
};

}  // namespace duskvale
