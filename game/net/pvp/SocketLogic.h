#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "game/protocol/records/PvpRecords.h"

namespace duskvale {

// What the game says over the connection of live matches.
class SocketSendLogic {
  public:
    static void Login();
    static void Match(int roleId, int cardSet);
    static void CancelMatch();
    // The action is complete: its step, the roles' states and the next player are there.
    static void SendPvpAction(const PvpActionVo& action);
    static void HeartBeat(int count);
};

// What the server says over it.
class SocketReceiveLogic {
  public:
    // By message type.
    static const std::map<std::int16_t, std::function<void(const std::string& text)>> EventHandler;
    static void ReceiveData(std::int16_t type, const std::string& text);
};

}  // namespace duskvale
