#pragma once
#include <memory>
#include <string>

#include "engine/net/Http.h"

namespace engine {
class Engine;
}

namespace duskvale {

class LocalServer;

struct StartOptions {
    // The game server's base address. Empty: one of this machine, which starts and ends with the game.
    std::string server = {};
    // None: one for real networks.
    std::unique_ptr<engine::HttpClient> http = {};
};

// The running game. The program and the journeys begin here; from then on the engine's frames run it. Its end saves
// everything and leaves the process as it was, so that another one can start. The engine must outlive it.
class RunningGame {
  public:
    RunningGame(engine::Engine& engine, StartOptions options);
    ~RunningGame();
    RunningGame(const RunningGame&) = delete;
    RunningGame& operator=(const RunningGame&) = delete;

  private:
    // What the game needs from this machine. When something is missing the player can try again.
    void Begin();
    void StartServer();
    void WatchServer();

    engine::Engine& engine;
    std::string remoteServer;
    std::unique_ptr<engine::HttpClient> http;
    std::unique_ptr<LocalServer> server;
};

}  // namespace duskvale
