#pragma once
#include <utility>
#include <vector>

#include "game/net/NetEventManager.h"

namespace engine {
class HttpClient;
}

namespace duskvale {

// Says who takes each answer of the server.
class NetTables {
  public:
    // Response codes and what handles them.
    using Handlers = std::vector<std::pair<int, NetEventManager::Handler>>;

    // Connects the game with the server at Release::server. Most answers change the player's data and are handled in
    // this room; the screens bring handlers for theirs. The client is polled by its owner and must outlive the
    // connection.
    static void NetInit(engine::HttpClient& client, const Handlers& ofScreens = {});
};

}  // namespace duskvale
