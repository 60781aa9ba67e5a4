#pragma once

namespace duskvale {

// Loads what the game needs and the server's configuration side by side, starts the services when both are there, and
// opens the first screen when the player's data is in step.
class GameMain {
  public:
    static void InitRes();
    // The player's data is in step with the server.
    static void SyncPlayerDataOver();

  private:
    static void InitGameConfig();
    static void ResInited();
    static void OnSyncComplete();
    static void GameInit();
};

}  // namespace duskvale
