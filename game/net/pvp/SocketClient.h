#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "game/framework/base/Session.h"

namespace duskvale {

// The one connection of live matches. It is made and broken only when told so; PvpManagement watches it. All of it runs
// on the main thread, and what comes in is handled in the frame after, in its order.
class SocketClient {
  public:
    static PerPlayer<SocketClient> Instance;
    SocketClient();
    ~SocketClient();

    // Connects to the server of the tables, and logs in as soon as it is there. A failure shows only by no answer.
    void Connect();
    // False without a connection. A frame that has begun to leave may still be lost.
    bool Send(std::int16_t type, const std::string& text);
    // Nothing of this connection is heard any more.
    void Close();
    // The connection was lost, not closed from here.
    std::function<void()> OnClose;

  private:
    struct Connection;
    std::unique_ptr<Connection> connection;
};

}  // namespace duskvale
