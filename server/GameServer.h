#pragma once
#include <memory>
#include <string>

#include "engine/base/JsonFwd.h"

namespace duskvale::server {

// The game server of this machine: takes the game's requests over HTTP and keeps the players in one database file.
class GameServer {
  public:
    // `tables` is the configuration bundle, `rules` what the server alone decides by. Throws when the database cannot
    // be used or the rules do not fit the tables.
    GameServer(const std::string& databasePath, engine::Json tables, const engine::Json& rules);
    ~GameServer();

    // Hands out the pictures of a folder, below "/server/pictures/".
    void ServePictures(const std::string& folder);
    // Hands out a text file as the page "/server/privacyPolicy".
    void ServePolicy(const std::string& file);
    // Begins to answer on this machine's own address, on a free port when `port` is 0. Throws when the port is taken.
    void Start(int port = 0);
    // The disk has lost something that was told to nobody. Only a server that starts again knows what is left.
    bool HasFailed() const;
    // The base address that the game is given. It ends with "/".
    std::string Address() const;

  private:
    struct Content;
    std::unique_ptr<Content> content;
};

}  // namespace duskvale::server
