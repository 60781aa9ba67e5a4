#pragma once
#include <map>
#include <string>

#include "game/net/HttpEventSender.h"

namespace duskvale {

// The protocol's two tables: where each request goes, and who handles each response code.
class NetTables {
  public:
    static std::map<std::string, HttpEventConfig> Routes();
    static void RegisterHandlers();

    // Builds both and connects the game with the server at Constants::server. The client is polled by its owner and
    // must outlive the connection.
    static void NetInit(engine::HttpClient& client);
};

}  // namespace duskvale
