#pragma once
#include <functional>
#include <vector>

#include "game/framework/assets/ResLoadManager.h"

namespace duskvale {

// Loads what the game needs and the server's configuration side by side, starts the services when both are there, and
// opens the first screen when the player's data is in step.
class GameMain {
  public:
    // Calls `next` when the whole group is there. Until then the player is told that files are damaged.
    static void LoadFiles(const std::vector<ResLoadManager::ResConfig>& group, const std::function<void()>& next,
                          const std::function<void(float)>& progress = {});
    static void InitRes();
    // The way into the game without a platform: as the player who was here last, or by the start window. So far only
    // tests take it.
    static void Login();
    // Asks a player whom the network keeps waiting whether he goes on waiting. If not, the game ends. So far only tests
    // ask.
    static void TimeOut();
    // The player's data is in step with the server.
    static void SyncPlayerDataOver();

  private:
    static void InitGameConfig();
    static void ResInited();
    static void OnSyncComplete();
    static void GameInit();
};

}  // namespace duskvale
