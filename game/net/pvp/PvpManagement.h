#pragma once
#include <optional>
#include <string>

#include "game/protocol/records/PvpRecords.h"

namespace duskvale {

// Keeps the connection of live matches while the player is in their lobby or in a match, asks for opponents, and holds
// his standing. What comes of it goes out as the events of PvpEvents.h. A lost connection comes back by itself.
class PvpManagement {
  public:
    // Seconds in which an opponent should be found.
    static constexpr int matchTimeout = 60;
    // Of the tiers, in the lobby of matches.
    static inline bool showFlame = true;
    // The login has told that the player has left a match whose end he has not heard. The link tells the rest.
    static inline bool hasMatch = false;

    // By the server's hours, on the device's clock.
    static bool IsAvailable();
    static bool IsConnected();
    // The connection was lost, or is not there yet, and is on its way.
    static bool IsConnecting();
    static bool IsMatching();
    // The standing, and the one before it; null before the first login.
    static const UserPvpInfo* CurrData();
    static const UserPvpInfo* PrevData();
    // Why the latest match is over.
    static MatchEnd LastEnd();

    static void StartConnect();
    // Ends all of it, until the next StartConnect.
    static void Disconnected();

    // Asks for an opponent with the chosen role and deck, now or as soon as there is a connection. False when one of
    // them is missing.
    static bool Match();
    static void SendCancelMatch();
    // The player has lost, or gives up.
    static void SendGameOver();

    static int GetRoleId();
    static void UpdateRoleId(int roleId);
    static std::string GetTierName(int tier);

    // ---- What the server says ----
    static void OnConnected(const UserPvpInfo& standing);
    // The login holds no more, as when another device has taken it over: the player is told, and led out.
    static void LoginRefused(const std::string& why);
    static void HeartBeat(const std::string& text);
    static void MatchSuccess(const GameStartResult& start);
    static void MatchResumed(const PvpNetReconnectVo& match);
    // Given up, or refused: then it says why.
    static void MatchCancelled(const std::string& refusal);
    static void NoMatch();
    static void ReceiveGameResult(const std::optional<UserPvpGameResult>& result);
};

}  // namespace duskvale
